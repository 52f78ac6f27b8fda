#pragma once

#include "features/diorama/progression/DioramaController.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class ContainerButton;

// Slides in, and then reveals what the player has bought with stars. A tap anywhere closes it.
class DioramaRewardPopup : public UIBuilderPopup {
protected:
    explicit DioramaRewardPopup(rt::Name className) : UIBuilderPopup(className, "album_claim_screen") {}
    void reveal(std::string_view titleKey, const std::string& caption, std::string_view hintKey);

    rt::Image* _stickerImage = nullptr;
    rt::Container *_placeholder = nullptr, *_progress = nullptr, *_starsOver = nullptr;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void setRevealed(bool);

    ContainerButton* _claimButton = nullptr;
    rt::TextField *_title = nullptr, *_caption = nullptr, *_tapAnywhereText = nullptr;
    rt::DisplayObject *_glowBackground = nullptr, *_starsBelow = nullptr;
    rt::DisplayObject *_starsFlash = nullptr, *_backdrop = nullptr;
};

// Unlocks the sticker when the popup has slid in. Pays for it and places it when the popup has closed.
class DioramaStickerRewardPopup : public DioramaRewardPopup {
public:
    static constexpr rt::Name NAME = "DioramaStickerRewardPopup";
    explicit DioramaStickerRewardPopup(rt::Ref<DioramaController> controller)
        : DioramaRewardPopup(NAME), _controller(std::move(controller)) {}

private:
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onExitCallback() override;
    void showProgress();

    rt::Ref<DioramaController> _controller;
    std::string _stickerId;
};

// Only shows the chest's reward, which has been granted already.
class DioramaChestRewardPopup : public DioramaRewardPopup {
public:
    static constexpr rt::Name NAME = "DioramaChestRewardPopup";
    explicit DioramaChestRewardPopup(Rewards granted)
        : DioramaRewardPopup(NAME), _granted(std::move(granted)) {}

private:
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onExitCallback() override;

    Rewards _granted;
};

}  // namespace game
