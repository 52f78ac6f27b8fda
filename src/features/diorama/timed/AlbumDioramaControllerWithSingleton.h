#pragma once

#include "features/diorama/IAlbumDioramaController.h"

namespace game {

// Tells the album about the dioramas of the timed form, but only about those that the player has reached.
class AlbumDioramaControllerWithSingleton : public IAlbumDioramaController {
public:
    const IDioramaDef* getDioramaDef(int id) const override;
    std::vector<int> getDioramasIds() const override;
    bool isDioramaCompleted(int id) const override;
    rt::Milliseconds getDioramaCompletedDate(int id) const override;
    bool wasDioramaSeen(int id) const override;
    void markDioramaAsSeen(int id) override;
    std::vector<std::string> getUnlockedStickers(int id) const override;
    bool hasNewCompletedDiorama() const override;
    std::vector<RewardDef> getDioramaRewards(int id) const override;
};

}  // namespace game
