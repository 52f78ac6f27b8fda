// From stars to a finished scene
//
//     unlock (the popup has arrived) -> place and pay (it has left) -> ... -> complete -> swap
//
// The game may be closed between any two of these. So an unlocked sticker is saved at once, together with its
// rewards and the mark "unpaid", and the next build of the hub pays for it and places it. Rewards are never
// granted here: they join the pending ones in the same save that earns them, and the arrival grants those.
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

    Diorama& setCurrentDiorama();  // the first that home has not moved past, else the last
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
    [[nodiscard]] std::vector<RewardDef> claimPendingRewards();  // for the caller to grant, in this same turn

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
