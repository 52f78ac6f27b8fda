#include "features/diorama/flow/ProgressStates.h"

#include "features/diorama/page/DioramaNewContentPopup.h"
#include "features/diorama/page/DioramaPage.h"
#include "features/diorama/page/ProgressionButton.h"
#include "features/diorama/scene/DioramaNewBackground.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NotificationType.h"

#include <algorithm>

namespace game {

bool ClaimStickerRewardsState::claimPending(std::string_view source) {
    const Rewards pending = _controller->claimPendingRewards();
    if (pending.empty()) return false;
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    Rewards granted = rewards.claimRewards(pending, source);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    rewards.showPopup(granted);
    return true;
}

void ClaimStickerRewardsState::execute() {
    claimPending(Rewarder::SRC_DIORAMA_STICKER_PLACE) ? continueAfterPopups() : continueWithFlow();
}

void ClaimDioramaRewardsState::execute() {
    if (!claimPending(Rewarder::SRC_DIORAMA_COMPLETE)) return continueWithFlow();
    bus().send(NotificationType::ENABLE_STARS_BUTTON_HELP);
    continueAfterPopups();
}

void CompleteDioramaState::execute() {
    // If a sticker is still to be placed, this step runs again after the sticker has landed.
    if (!_controllers.dlc->isDioramaDLCEnabled &&
        !_controllers.diorama->currentDiorama().hasUnplacedSticker())
        _controllers.diorama->completeCurrentDiorama();
    continueWithFlow();
}

void ContentUnlockPopupState::execute() {
    if (!_controller->shouldShowNewContent()) return continueWithFlow();
    rt::make<DioramaNewContentPopup>(_controller)->insertFirstInQueue();
    continueAfterPopups();
}

Diorama* DioramaSwapperState::dueNext() const {
    const DioramaController& dioramas = *_controllers.diorama;
    return dioramas.currentDiorama().getStickersLeft().size() <= STICKERS_TO_LOAD_NEXT_DIORAMA
               ? dioramas.getNextDiorama()
               : nullptr;
}

std::vector<std::string> DioramaSwapperState::assetsToLoad() {
    const Diorama& current = _controllers.diorama->currentDiorama();
    if (!_controllers.dlc->isDioramaDownloaded(current)) return {};
    std::vector<std::string> scenes = current.dioramaDef().assets();
    if (const Diorama* next = dueNext())
        std::ranges::copy(next->dioramaDef().assets(), std::back_inserter(scenes));
    return scenes;
}

void DioramaSwapperState::showScene(const Diorama& diorama) {
    DioramaDLCHelper& dlc = *_controllers.dlc;
    dlc.isDioramaDLCEnabled = !dlc.isDioramaDownloaded(diorama);
    const auto scene =
        dlc.isDioramaDLCEnabled ? dlc.getDioramaDLCBackground() : rt::make<DioramaNewBackground>(diorama);
    _page.addSceneBehind(scene);
    _scene = scene;
}

void DioramaSwapperState::execute() {
    const Diorama& current = _controllers.diorama->currentDiorama();
    const bool swaps = current.isCompleted() && !current.swapped && _scene;
    const Diorama* next = dueNext();
    // After the last diorama there is no next one, so its own scene is shown again.
    if (!next) return swaps ? swap(current) : continueWithFlow();

    BaseAssetLoader& loader = Singleton::assetLoader();
    loader.enqueueTemporaryScenes(next->dioramaDef().assets(), Sweep::Nothing);
    loader.loadScenes(AssetLoaderCallersId::MAP_SCREEN_LOAD_ASSETS, _waiting.guarded([this, swaps] {
        if (swaps) swap(*dueNext());
    }),
                      LoadDelay::None);
    if (!swaps) continueWithFlow();
}

void DioramaSwapperState::swap(const Diorama& next) {
    const rt::Ref<DioramaNewBackground> oldScene = _scene.lock();
    const int finished = _controllers.diorama->currentDiorama().id();
    Scenes unused = _controllers.diorama->currentDiorama().dioramaDef().assets();
    for (const std::string& kept : next.dioramaDef().assets()) std::erase(unused, kept);

    showScene(next);
    _controllers.diorama->markCurrentDioramaAsSwapped();
    _controllers.diorama->setCurrentDiorama();
    // The flow continues when the animation has ended.
    oldScene->swapAnimation(finished, [unused] { Singleton::assetLoader().unloadScenes(unused); });
}

UpdateProgressionButtonState::UpdateProgressionButtonState(DioramaControllers controllers,
                                                           ProgressionButton& starsButton,
                                                           ProgressionButton& chestButton)
    : IDioramaFlowState(DioramaAnimationOrder::UPDATE_PROGRESSION_BUTTON),
      _controllers(std::move(controllers)), _starsButton(starsButton), _chestButton(chestButton) {
    showButton();
}

bool UpdateProgressionButtonState::showButton() {
    const bool chest = _controllers.starsFillTheChest();
    _chestButton.setVisible(chest);
    _starsButton.setVisible(!chest);
    return chest;
}

void UpdateProgressionButtonState::execute() {
    if (showButton()) {
        _chestButton.update();
    } else if (!_controllers.diorama->currentDiorama().hasUnplacedSticker()) {
        // Until a sticker is placed, it is not paid for, and the stars' button would show too many stars.
        _controllers.chest->resetTier();
        _starsButton.update();
    }
    continueWithFlow();
}

}  // namespace game
