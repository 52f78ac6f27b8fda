#include "features/diorama/progression/DioramaController.h"

#include "features/diorama/progression/DioramaPersistence.h"
#include "runtime/clock/TimeSource.h"

#include <algorithm>

namespace game {
namespace {

constexpr std::string_view UNPAID = "unpaid";

}  // namespace

Diorama& DioramaController::setCurrentDiorama() {
    std::vector<Diorama>& dioramas = _model->dioramas();
    const auto last = std::ranges::find(dioramas, _maxSnapshotAvailable, &Diorama::id);
    if (last == dioramas.end())
        throw DioramaError("Please check maxSnapshotAvailable: " + std::to_string(_maxSnapshotAvailable));

    const auto open = std::ranges::find(dioramas, false, &Diorama::swapped);
    _currentDiorama = &*(open == dioramas.end() ? last : open);
    if (_currentDiorama->unlockedAt.value_or(0) == 0) {
        _currentDiorama->unlockedAt = rt::now();
        saveCurrentDiorama();
    }
    _persistence.setCurrentDiorama(_currentDiorama->id());
    _tracker.trackDioramaStart(*_currentDiorama);
    return *_currentDiorama;
}

void DioramaController::saveCurrentDiorama() {
    _persistence.setDioramas(
        _persistence.getDioramas().set(std::to_string(_currentDiorama->id()), _currentDiorama->toRecord()));
}

Diorama* DioramaController::getNextDiorama() const {
    for (Diorama& diorama : _model->dioramas())
        if (!diorama.isCompleted() && diorama.id() <= _maxSnapshotAvailable && &diorama != _currentDiorama)
            return &diorama;
    return nullptr;
}

bool DioramaController::canUnlockStickerCurrentDiorama() const {
    return _currentDiorama->canUnlockSticker(_persistence.getUserStars());
}

std::string DioramaController::unlockStickerCurrentDiorama() {
    auto [id, sticker] = _currentDiorama->unlockSticker(_persistence.getUserStars());
    _persistence.setStickers(_persistence.getStickers().set(id, sticker.set(UNPAID, true)));
    addPendingRewards(_currentDiorama->getStickerRewards(id));
    return id;
}

void DioramaController::markStickerAsPlaced(std::string_view stickerId) {
    if (!_currentDiorama->hasSticker(stickerId)) return;
    rt::Value stickers = _persistence.getStickers();
    // False for a sticker from the timed form: the player already owned it there, so it costs no stars now.
    const bool unpaid = stickers[stickerId][UNPAID].toBool();
    _persistence.setStickers(stickers.set(stickerId, _currentDiorama->markStickerAsPlaced(stickerId)));
    if (!unpaid) return;

    const DioramaStickerDef& sticker = _currentDiorama->getStickerDef(stickerId);
    _persistence.setUserStars(_persistence.getUserStars() - sticker.stickerPackCost);
    _tracker.trackMarkStickerAsPlaced(*_currentDiorama, sticker, _persistence.getUserStars());
}

void DioramaController::placeLeftOverStickers() {
    while (_currentDiorama->hasUnplacedSticker())
        markStickerAsPlaced(_currentDiorama->getNextStickersUnplaced());
}

bool DioramaController::canCompleteCurrentDiorama() const {
    return _currentDiorama && !_currentDiorama->isCompleted() && _currentDiorama->hasAllStickers();
}

void DioramaController::completeCurrentDiorama() {
    if (!canCompleteCurrentDiorama()) return;
    _currentDiorama->claimedAt = rt::now();
    _currentDiorama->state = Diorama::DIORAMA_STATE_COMPLETE;
    saveCurrentDiorama();
    if (DioramaRecord::wasPaid(_currentDiorama->id())) return;
    DioramaRecord::setPaid(_currentDiorama->id());
    addPendingRewards(_currentDiorama->getRewards());
}

void DioramaController::markCurrentDioramaAsSwapped() {
    if (!_currentDiorama || !_currentDiorama->isCompleted()) return;
    _currentDiorama->swapped = true;
    saveCurrentDiorama();
}

std::vector<RewardDef> DioramaController::getPendingRewards() const {
    return _persistence.getPendingRewards();
}

std::vector<RewardDef> DioramaController::claimPendingRewards() {
    std::vector<RewardDef> rewards = getPendingRewards();
    if (!rewards.empty()) _persistence.setPendingRewards({});
    return rewards;
}

void DioramaController::addPendingRewards(const std::vector<RewardDef>& earned) {
    std::vector<RewardDef> rewards = getPendingRewards();
    rewards.insert(rewards.end(), earned.begin(), earned.end());
    _persistence.setPendingRewards(rewards);
}

}  // namespace game
