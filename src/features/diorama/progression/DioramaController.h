// From stars to a finished scene
//
//     unlock (the popup has opened) -> place and pay (the popup has closed) -> ... -> complete -> swap
//
// The game may be closed between any two of these. So an unlocked sticker is saved at once, together with its
// rewards and the mark "unpaid". If it was not placed before the game closed, home pays for it and places it
// when it next loads. Rewards are only saved as pending here; ClaimStickerRewardsState grants them.
#pragma once

#include "features/diorama/progression/DioramaTracker.h"
#include "features/diorama/progression/DioramasInMemory.h"

namespace game {

class DioramaController : public rt::Object {
public:
    DioramaController(IDioramaProgressionPersistence& persistence, DioramaTracker tracker,
                      rt::Ref<DioramasInMemory> model, int maxSnapshotAvailable)
        : _persistence(persistence), _tracker(tracker), _model(std::move(model)),
          _maxSnapshotAvailable(maxSnapshotAvailable) {}

    Diorama& setCurrentDiorama();  // chooses the first that is not `swapped` yet, else the last
    Diorama& currentDiorama() const { return *_currentDiorama; }
    Diorama* getNextDiorama() const;
    bool isLastDiorama() const { return _currentDiorama->id() == _maxSnapshotAvailable; }

    bool canUnlockStickerCurrentDiorama() const;
    std::string unlockStickerCurrentDiorama();
    void markStickerAsPlaced(std::string_view stickerId);
    void placeLeftOverStickers();

    bool canCompleteCurrentDiorama() const;
    void completeCurrentDiorama();
    void markCurrentDioramaAsSwapped();

    std::vector<RewardDef> getPendingRewards() const;
    [[nodiscard]] std::vector<RewardDef> claimPendingRewards();  // the caller grants them in the same frame

private:
    void addPendingRewards(const std::vector<RewardDef>&);
    void saveCurrentDiorama();

    IDioramaProgressionPersistence& _persistence;
    DioramaTracker _tracker;
    rt::Ref<DioramasInMemory> _model;
    int _maxSnapshotAvailable;
    Diorama* _currentDiorama = nullptr;
};

}  // namespace game
