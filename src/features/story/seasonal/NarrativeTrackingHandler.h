#pragma once
#include "runtime/core/Object.h"

namespace game {

class SeasonalNarrativeManager;
struct AbstractStoreObject;
struct NarrativeQuestVO;

// Reports the seasonal story to the analytics. Each event is sent before the balance of tokens changes.
class NarrativeTrackingHandler : public rt::Object {
public:
    explicit NarrativeTrackingHandler(const SeasonalNarrativeManager& manager) : _manager(manager) {}

    void trackCompletedQuest(const NarrativeQuestVO&) const;
    void onLevelWon(int multiplier) const;

private:
    void build() override;
    void onPurchase(const AbstractStoreObject&) const;
    void onPartBought(const rt::Value& update) const;
    void onStoryOpened(const rt::Value& season) const;
    bool concernsUs(const rt::Value& season) const;
    rt::Value task(int price) const;

    const SeasonalNarrativeManager& _manager;
};

}  // namespace game
