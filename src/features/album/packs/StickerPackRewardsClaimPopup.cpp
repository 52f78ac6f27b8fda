#include "features/album/packs/StickerPackRewardsClaimPopup.h"

#include "features/album/AlbumConfig.h"
#include "features/album/StickerRewardController.h"
#include "features/album/packs/StickerShow.h"
#include "features/rewards/Celebration.h"
#include "features/rewards/RewardColorChanger.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

void StickerPackRewardsClaimPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("claimButton", _claimButton);
    b.need("placeholder", _placeholder);
    b.need("revealed", _revealed);
    b.need("stickerImage", _stickerImage);
    b.need("stickerName", _stickerName);
    b.need("counter", _counter);
    b.need("tapAnywhereText", _tapAnywhereText);
    b.need("background", _background);
    b.need("glowBackground", _glowBackground);
    b.need("starsOver", _starsOver);
    b.need("starsBelow", _starsBelow);
    b.need("starsFlash", _starsFlash);
}

void StickerPackRewardsClaimPopup::init() {
    UIBuilderPopup::init();
    addParticleField();
    std::erase_if(_rewards, [](const RewardDef& reward) { return reward.empty(); });
    _stickerName->setText(localized(_packName));
    _revealed->setVisible(false);
    _pack = &_placeholder->add<SkelrigElement>(_packName, nullptr, SkelrigElement::Load::Yes);
    _pack->seekAndPlay("idle");
    tap(_claimButton, [this] { onTap(); });

    _pictures = rt::make<SceneLease>(StickerRewardController::getRewardAssetNames(_rewards));
    _pictures->whenLoaded(guarded([this] {
        _rewardsLoaded = true;
        if (_phase == Phase::Tapped) onPackTriggered();
    }));
}

void StickerPackRewardsClaimPopup::onTap() {
    if (_phase == Phase::Closed) return onPackTriggered();
    if (_phase == Phase::Stickers) showNextReward();
}

void StickerPackRewardsClaimPopup::onPackTriggered() {
    _tapAnywhereText->setVisible(false);
    _wiggling.end();
    _phase = _rewardsLoaded ? Phase::Opening : Phase::Tapped;
    if (!_rewardsLoaded) return Celebration::rockWaitingPack(_wiggling, *_placeholder);

    _placeholder->setRotation(0);
    _pack->seekAndPlay(StickerShow::STICKER_PACK_ANIMATION);
    playSound("hm_sfx_pack_tear");
    after(0.5, [this] {
        playSound("hm_sfx_explode_big_cross");
        Singleton::particleEffects().executePresetEffects(
            *_particleField, _placeholder->position() - rt::Point{0, 180}, {"popUpReward_burst_sparkles"});
    });
    tween(*_placeholder, EFFECT_DURATION)
        .alpha(0)
        .by(rt::Property::Y, 260)
        .ease(rt::ease::CubicIn)
        .delay(PACK_OPENING_ANIMATION_DURATION);
    after(PACK_OPENING_ANIMATION_DURATION + EFFECT_DURATION, [this] { onPackGone(); });
}

void StickerPackRewardsClaimPopup::onPackGone() {
    std::exchange(_pack, nullptr)->dispose();
    _phase = Phase::Stickers;
    showNextReward();
}

void StickerPackRewardsClaimPopup::showNextReward() {
    _wiggling.end();
    if (_next == _rewards.size()) return closePopUp();
    const RewardDef& reward = _rewards[_next++];
    _tapAnywhereText->setVisible(true);
    _revealed->setVisible(true);
    _counter->setText(std::to_string(_next) + " / " + std::to_string(_rewards.size()));
    _stickerImage->setRotation(0);
    _stickerImage->setTexture(texture(reward.asset), rt::Image::Fit::KeepSize);
    Celebration::wiggle(_wiggling, *_stickerImage, 15, 0.1f, 15);
    StickerShow::shimmer(*_stickerImage, reward.rarity == StickerRarityTypes::HOLO);
    StickerShow::describe(*_sprite, reward);
    tintFor(reward);

    playSound("hm_sfx_world_transition_clouds");
    tween(*_background, EFFECT_DURATION).from(rt::Property::Alpha, 0).alpha(0.5f).ease(rt::ease::CubicIn);
    playLayoutTweens("reveal");
    playSound("hm_sfx_star_levelcomplete_sparkle");
    const std::string_view tune = StickerShow::soundOf(reward);
    if (tune.empty()) return;
    playSound(tune);
    Singleton::particleEffects().executePresetEffects(
        *_particleField, _glowBackground->position(),
        {"reward_sparks", "reward_confetti_red", "reward_confetti_yellow", "reward_confetti_blue"});
}

void StickerPackRewardsClaimPopup::tintFor(const RewardDef& reward) {
    RewardColorChanger::tintStage(reward.rarity,
                                  {*_background, *_glowBackground, *_starsFlash, *_starsOver, *_starsBelow});
}

}  // namespace game
