#include "features/diorama/page/DioramaRewardPopup.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/rewards/RewardElement.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/DioramaNotifications.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr float STICKER_SIZE = 318.32f * 640 / 750;

}  // namespace

void DioramaRewardPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("claimButton", _claimButton);
    b.need("stickerImage", _stickerImage);
    b.need("placeholder", _placeholder);
    b.need("progress", _progress);
    b.need("title", _title);
    b.need("caption", _caption);
    b.need("tapAnywhereText", _tapAnywhereText);
    b.need("glowBackground", _glowBackground);
    b.need("starsOver", _starsOver);
    b.need("starsBelow", _starsBelow);
    b.need("starsFlash", _starsFlash);
    b.need("backdrop", _backdrop);
}

void DioramaRewardPopup::init() {
    UIBuilderPopup::init();
    setRevealed(false);
    tap(_claimButton, [this] { closePopUp(); });
    on(*this, BaseUIBuilderPopup::CLOSE_POPUP, [this] { tween(*_sprite, TWEEN_DURATION_SECONDS).alpha(0); });
}

void DioramaRewardPopup::setRevealed(bool revealed) {
    _claimButton->setTouchable(revealed);
    for (rt::DisplayObject* piece : std::initializer_list<rt::DisplayObject*>{
             _backdrop, _placeholder, _tapAnywhereText, _glowBackground, _starsOver, _starsBelow})
        piece->setVisible(revealed);
}

void DioramaRewardPopup::reveal(std::string_view titleKey, const std::string& caption,
                                std::string_view hintKey) {
    _title->setText(localized(titleKey));
    _caption->setText(caption);
    _tapAnywhereText->setText(localized(hintKey));
    setRevealed(true);
    playLayoutTweens("onReveal");
    playSound("hm_sfx_star_levelcomplete_sparkle");
}

void DioramaStickerRewardPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    DioramaRewardPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (isClosing()) return;
    if (!_controller->canUnlockStickerCurrentDiorama()) return closePopUp();

    _stickerId = _controller->unlockStickerCurrentDiorama();
    _stickerImage->setTexture(texture(_stickerId));
    _stickerImage->alignPivot();
    _stickerImage->setScale(STICKER_SIZE / std::max(_stickerImage->box().width, _stickerImage->box().height));
    showProgress();
    reveal("snapshot_new_sticker", localized(_stickerId), "snapshot_tap_to_place");
}

void DioramaStickerRewardPopup::showProgress() {
    const Diorama& diorama = _controller->currentDiorama();
    const std::size_t owned = diorama.getUnlockedStickers().size(), all = diorama.getAllStickersIds().size();
    _progress->setVisible(true);
    part<rt::TextField>(*_progress, "text")
        .setText(localized("snapshots_name_" + std::to_string(diorama.id())) + "  " + std::to_string(owned) +
                 " / " + std::to_string(all));
    rt::DisplayObject& fill = part(*_progress, "fill");
    const float step = fill.width() / float(all);
    tween(fill, 0.4).from(rt::Property::Width, step * float(owned - 1)).width(step * float(owned)).delay(0.6);
}

void DioramaStickerRewardPopup::onExitCallback() {
    DioramaRewardPopup::onExitCallback();
    if (_stickerId.empty())
        return bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::STICKER_PLACED);
    _controller->markStickerAsPlaced(_stickerId);
    bus().send(DIORAMA_STICKER_ANIMATION_START, _stickerId);
}

void DioramaChestRewardPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    DioramaRewardPopup::onDisplayPopUpTweenComplete(std::move(shown));
    _stickerImage->setVisible(false);
    const float scale = _granted.size() == 1 ? 2 : 1.3f;
    float x = 0;
    for (const RewardDef& reward : _granted) {
        auto& element = _placeholder->add<RewardElement>(
            reward, RewardElement::Options{.layout = RewardElement::LEVEL_LAYOUT,
                                           .fixedAmount = reward.fixedAmount()});
        element.alignPivot();
        element.setScale(scale);
        element.setX(x + element.width() * (1 - float(_granted.size())) / 2);
        x += element.width();
    }
    part(*_starsOver, "chest").setVisible(true);
    reveal("snapshot_chest_title", "", "snapshot_tap_to_continue");
}

void DioramaChestRewardPopup::onExitCallback() {
    DioramaRewardPopup::onExitCallback();
    bus().send(DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::STICKER_REWARDS_CLAIM);
}

}  // namespace game
