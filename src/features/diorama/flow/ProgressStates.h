// The steps of the star form that claim rewards, complete a diorama and show the next one.
#pragma once

#include "features/diorama/DioramaControllers.h"
#include "features/diorama/flow/DioramaScreenFlow.h"

namespace game {

class DioramaPage;
class ProgressionButton;

// Grants all pending rewards, and shows those that were really granted.
class ClaimStickerRewardsState : public IDioramaFlowState {
public:
    explicit ClaimStickerRewardsState(rt::Ref<DioramaController> controller,
                                      std::string_view name = DioramaAnimationOrder::STICKER_REWARDS_CLAIM)
        : IDioramaFlowState(name), _controller(std::move(controller)) {}
    void execute() override;

protected:
    bool claimPending(std::string_view source);

private:
    rt::Ref<DioramaController> _controller;
};

class ClaimDioramaRewardsState : public ClaimStickerRewardsState {
public:
    explicit ClaimDioramaRewardsState(rt::Ref<DioramaController> controller)
        : ClaimStickerRewardsState(std::move(controller), DioramaAnimationOrder::DIORAMA_REWARDS_CLAIM) {}
    void execute() override;
};

class CompleteDioramaState : public IDioramaFlowState {
public:
    explicit CompleteDioramaState(DioramaControllers controllers)
        : IDioramaFlowState(DioramaAnimationOrder::COMPLETE_DIORAMA), _controllers(std::move(controllers)) {}
    void execute() override;

private:
    DioramaControllers _controllers;
};

class ContentUnlockPopupState : public IDioramaFlowState {
public:
    explicit ContentUnlockPopupState(rt::Ref<DioramaContentUnlockController> controller)
        : IDioramaFlowState(DioramaAnimationOrder::DIORAMA_CONTENT_UNLOCK),
          _controller(std::move(controller)) {}
    void execute() override;

private:
    rt::Ref<DioramaContentUnlockController> _controller;
};

// Shows the current diorama, and after its completion the next one. The next one's pictures are loaded when
// at most two stickers are left to place; the old ones are freed after the swap.
class DioramaSwapperState : public IDioramaFlowState {
public:
    static constexpr std::size_t STICKERS_TO_LOAD_NEXT_DIORAMA = 2;

    DioramaSwapperState(DioramaControllers controllers, DioramaPage& page)
        : IDioramaFlowState(DioramaAnimationOrder::SWAP_DIORAMA_ANIMATION),
          _controllers(std::move(controllers)), _page(page) {}

    std::vector<std::string> assetsToLoad();
    void postInit() { showScene(_controllers.diorama->currentDiorama()); }
    void execute() override;
    bool locksInput() const override { return true; }

private:
    Diorama* dueNext() const;
    void showScene(const Diorama&);
    void swap(const Diorama& next);

    DioramaControllers _controllers;
    DioramaPage& _page;
    rt::Weak<DioramaNewBackground> _scene;
};

// Shows the stars' button, or the chest's while there is no sticker to buy.
class UpdateProgressionButtonState : public IDioramaFlowState {
public:
    UpdateProgressionButtonState(DioramaControllers, ProgressionButton& starsButton,
                                 ProgressionButton& chestButton);
    void execute() override;

private:
    bool showButton();  // true if it shows the chest's button

    DioramaControllers _controllers;
    ProgressionButton &_starsButton, &_chestButton;
};

}  // namespace game
