#pragma once

#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

namespace game {

class IDioramaDef;
struct RewardDef;

// The dioramas as the album and its tab see them, whichever form is running.
class IAlbumDioramaController : public rt::Object {
public:
    virtual const IDioramaDef* getDioramaDef(int dioramaId) const = 0;
    virtual std::vector<int> getDioramasIds() const = 0;
    virtual bool isDioramaCompleted(int dioramaId) const = 0;
    virtual rt::Milliseconds getDioramaCompletedDate(int dioramaId) const = 0;  // if not complete: rt::now()
    virtual bool wasDioramaSeen(int dioramaId) const = 0;
    virtual void markDioramaAsSeen(int dioramaId) = 0;
    virtual std::vector<std::string> getUnlockedStickers(int dioramaId) const = 0;
    virtual bool hasNewCompletedDiorama() const = 0;
    virtual std::vector<RewardDef> getDioramaRewards(int dioramaId) const = 0;
};

}  // namespace game
