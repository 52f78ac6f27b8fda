#include "features/diorama/timed/StickerPackClaimPopup.h"

#include "features/diorama/DioramaTypes.h"
#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/rewards/RewardElement.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "ui/ContainerButton.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/armatures/SkelrigElement.h"

namespace game {

constexpr float ROW_WIDTH = 520;  // of all stickers together

void StickerPackClaimPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("packButton", _packButton);
    b.need("packSprite", _packSprite);
    b.need("stickerPlaceholder", _stickerPlaceholder);
    b.need("stickersLayoutGroup", _stickersLayoutGroup);
    b.need("text", _text);
    b.need("sparkles", _sparkles);
    b.need("wheelGlow", _wheelGlow);
}

void StickerPackClaimPopup::init() {
    UIBuilderPopup::init();
    initAnimations();
}

void StickerPackClaimPopup::initAnimations() {
    _popupState = !_rewards.empty()       ? Page::ShowReward
                  : !_stickersIds.empty() ? Page::ShowSticker
                                          : Page::None;
    for (const RewardDef& reward : _rewards) {
        _stickersLayoutGroup
            ->add<RewardElement>(reward, RewardElement::Options{.layout = RewardElement::LEVEL_LAYOUT,
                                                                .fixedAmount = reward.fixedAmount()})
            .setScale(_rewards.size() > 2 ? 1.4f : 2.f);
    }
    for (rt::DisplayObject* later : std::initializer_list<rt::DisplayObject*>{
             _stickersLayoutGroup, _stickerPlaceholder, _wheelGlow, _sparkles,
             &part(*_sparkles, _isExtraPack ? STAR_PACK_SPARKLES : EXTRA_PACK_SPARKLES)})
        later->setVisible(false);

    _packArmature = &_packSprite->add<SkelrigElement>(SkeletonAnimationName::STICKER_PACK, nullptr,
                                                      SkelrigElement::Load::Yes);
    _packArmature->seekAndPlay(_isExtraPack ? rt::Name("extraPack_idle") : rt::Name("starPack_idle"));
    awaitPackTap();
    after(0.5, [this] { reproduceSound("hm_sfx_explode_big_cross"); });
}

void StickerPackClaimPopup::awaitTap(void (StickerPackClaimPopup::*handler)()) {
    _tapping.end();
    _tapping.tap(_packButton, [this, handler] {
        _tapping.end();
        _text->setVisible(false);
        (this->*handler)();
    });
}

void StickerPackClaimPopup::onPackTriggered() {
    _packArmature->seekAndPlay(_isExtraPack ? EXTRA_PACK_ANIMATION : STAR_PACK_ANIMATION);
    after(PACK_OPENING_ANIMATION_DURATION, [this] { onAnimationEnd(); });
    bus().send(NotificationType::QUEST_STEP, {"Snapshot", "stickerPack"});
}

void StickerPackClaimPopup::onAnimationEnd() {
    reproduceSound("hm_sfx_world_transition_clouds");
    playLayoutTweens("onOpened");
    after(EFFECT_GLOW_DURATION, [this] { turnOnSparkles(); });
    _wheelGlow->setVisible(true);
    tween(*_packSprite, EFFECT_DURATION).alpha(0).then([this] { removeStickerPack(); });

    _stickersLayoutGroup->setVisible(true);
    if (_popupState == Page::ShowSticker) showSticker();
    if (_popupState == Page::None) closePopUp();
}

void StickerPackClaimPopup::turnOnSparkles() {
    reproduceSound("hm_sfx_star_levelcomplete_sparkle");
    _sparkles->setVisible(true);
}

void StickerPackClaimPopup::removeStickerPack() {
    _packSprite->setVisible(false);
    _text->setVisible(true);
    awaitTap(&StickerPackClaimPopup::onStickerTriggered);
}

void StickerPackClaimPopup::showSticker() {
    _popupState = Page::ShowSticker;
    _stickersLayoutGroup->removeChildren();
    for (const std::string& id : _stickersIds) setSticker(_stickersLayoutGroup->add<rt::Image>(texture(id)));
    playLayoutTweens("onOpened");
    _text->setVisible(true);
    awaitTap(&StickerPackClaimPopup::onStickerTriggered);
}

void StickerPackClaimPopup::setSticker(rt::Image& picture) const {
    const float room = std::min(_stickerPlaceholder->width(), ROW_WIDTH / float(_stickersIds.size()));
    picture.setScale(room / std::max(picture.width(), picture.height()));
}

void StickerPackClaimPopup::onStickerTriggered() {
    if (_popupState == Page::ShowReward && !_stickersIds.empty()) return showSticker();
    tween(*_packButton, EFFECT_DURATION).alpha(0);
    after(EFFECT_DURATION, [this] { closePopUp(); });
}

void StickerPackClaimPopup::onExitCallback() {
    UIBuilderPopup::onExitCallback();
    DioramaRecord::setPendingRewards({});
    if (_stickersIds.empty())
        bus().send(NotificationType::DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::STICKER_ANIMATION);
    for (const std::string& id : _stickersIds)
        bus().send(NotificationType::DIORAMA_UNLOCK_STICKER_ANIMATION_START, id);
}

}  // namespace game
