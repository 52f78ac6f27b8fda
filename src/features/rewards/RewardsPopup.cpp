#include "features/rewards/RewardsPopup.h"

#include "features/rewards/Celebration.h"
#include "features/rewards/RewardColorChanger.h"
#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/armatures/SkelrigElement.h"

#include <cmath>

namespace game {
namespace {

constexpr double OPENING_SECONDS = 1, BURST_DELAY = 0.5, FADE_SECONDS = 0.6;
constexpr int MOST_IN_A_ROW = 3;
constexpr float WIDEST_ELEMENT = 400;
constexpr float ANY_WINDOW = 20'000;

std::string_view armatureOf(std::string_view packName) {
    if (packName == "extra_pack") return Rewarder::REWARD_STICKER_PACK_EXTRA_PACK;
    if (packName == "super_mystery_pack") return Rewarder::REWARD_STICKER_PACK_SUPER_MYSTERY_PACK;
    if (packName == "ultra_mystery_pack") return Rewarder::REWARD_STICKER_PACK_ULTRA_MYSTERY_PACK;
    return Rewarder::REWARD_STICKER_PACK_MYSTERY_PACK;
}

}  // namespace

RewardsPopup::RewardsPopup(const Rewards& rewards, rt::Action onCloseCallback, Reveal reveal)
    : UIBuilderPopup(NAME, "rewards_popup", BackKey::Closes), _reveal(reveal),
      _loader(Singleton::onDemandLoaderController()) {
    setExitCallback(std::move(onCloseCallback));
    for (const RewardDef& reward : rewards) {
        const bool isSticker = reward.type == Rewarder::REWARD_COLLECTION_STICKER || !reward.parent.empty();
        if (!reward.empty()) (isSticker ? _stickers : _rewards).push_back(reward);
    }
}

void RewardsPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("claimButton", _claimButton);
    b.need("rewardImage", _rewardImage);
    b.need("rewardAmount", _rewardAmount);
    b.need("allRewardsContainer", _allRewardsContainer);
    b.need("placeholder", _placeholder);
    b.need("tapAnywhereText", _tapAnywhereText);
    b.need("glowBackground", _glowBackground);
    b.need("starsOver", _starsOver);
    b.need("starsBelow", _starsBelow);
    b.need("starsFlash", _starsFlash);
}

void RewardsPopup::init() {
    UIBuilderPopup::init();
    _imageFrame = _rewardImage->bounds();
    _allRewardsContainer->setArrangement(
        {.kind = rt::Arrangement::Flow, .hAlign = rt::HAlign::Center, .vAlign = rt::VAlign::Center});
    setEffectsVisible(false);
}

void RewardsPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    _backdrop = &addChildAt(rt::make<rt::Quad>(ANY_WINDOW, ANY_WINDOW, rt::WHITE), 0);
    _backdrop->alignPivot();
    _backdrop->setAlpha(0);
    _backdrop->setTouchable(false);
    tap(_claimButton, [this] { onTap(); });
    _phase = Phase::Common;
    revealNext();
    UIBuilderPopup::onDisplayPopUpTweenComplete(std::move(shown));
}

rt::Ref<rt::DisplayObject> RewardsPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(Celebration::DIMMING);
}

void RewardsPopup::onExitCallback() {
    _loader.unloadAllLoaded();
    UIBuilderPopup::onExitCallback();
}

void RewardsPopup::onTap() {
    if (_phase == Phase::Common || _phase == Phase::Stickers) return revealNext();
    if (_phase == Phase::PackWaiting) onPackTapped();
}

// ---- the rewards ----

void RewardsPopup::revealNext() {
    _wiggling.end();
    if (_next == _rewards.size())
        return _phase == Phase::Common && !_stickers.empty() ? showPack() : closePopUp();

    const bool asGrid = _phase == Phase::Common && _reveal == Reveal::Together;
    setEffectsVisible(true);
    _allRewardsContainer->setVisible(asGrid);
    _rewardImage->setVisible(!asGrid);
    _rewardAmount->setVisible(!asGrid);
    asGrid ? fillGrid() : showSingle(_rewards[_next++]);
    tintFor(_rewards[_next - 1]);

    playSound(SoundIds::SOUND_WORLD_TRANSITION_CLOUDS);
    tween(*_backdrop, FADE_SECONDS).from(rt::Property::Alpha, 0).alpha(0.5f).ease(rt::ease::CubicIn);
    playLayoutTweens("reveal");
    playLayoutTweens("flash");
    playSound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
}

void RewardsPopup::fillGrid() {
    const int perRow = std::min(int(std::ceil(std::sqrt(double(_rewards.size())))), MOST_IN_A_ROW);
    const int rows = (int(_rewards.size()) + perRow - 1) / perRow;
    const rt::Size room = _allRewardsContainer->box();
    const float width =
        std::floor(std::min({room.width / float(perRow), room.height / float(rows), WIDEST_ELEMENT}));
    rt::Arrangement grid = _allRewardsContainer->arrangement();
    grid.padding.left = grid.padding.right = std::floor((room.width - width * float(perRow)) / 2) - 1;
    _allRewardsContainer->setArrangement(grid);

    for (const RewardDef& reward : _rewards) {
        auto& element = _allRewardsContainer->add<RewardElement>(reward);
        if (element.glow) element.glow->setVisible(false);
        element.scaleToWidth(width);
        Celebration::wiggle(_wiggling, element.image(), rt::runtime().random().between(12.0, 18.0), 0.1f, 15);
    }
    _next = _rewards.size();
}

void RewardsPopup::showSingle(const RewardDef& reward) {
    _rewardImage->setRotation(0);
    _rewardImage->setBox({_imageFrame.width, _imageFrame.height});
    _rewardImage->setScale(1);
    _rewardImage->alignPivot();
    RewardElement::showIcon(*_rewardImage, Celebration::largeIconOf(reward));
    _rewardImage->setPosition(_imageFrame.center());
    Celebration::wiggle(_wiggling, *_rewardImage, 15, 0.1f, 15);
    _rewardAmount->setText(
        reward.type == Rewarder::REWARD_COLLECTION_STICKER ? "" : RewardElement::ownAmountText(reward));
}

void RewardsPopup::tintFor(const RewardDef& reward) {
    RewardColorChanger::tintStage(reward.rarity,
                                  {*_backdrop, *_glowBackground, *_starsFlash, *_starsOver, *_starsBelow});
}

void RewardsPopup::setEffectsVisible(bool visible) {
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_glowBackground, _starsOver, _starsBelow, _starsFlash,
                                                   _allRewardsContainer, _rewardImage, _rewardAmount})
        part->setVisible(visible);
}

// ---- the pack ----

void RewardsPopup::showPack() {
    _phase = Phase::PackWaiting;
    _rewards = _stickers;
    _next = 0;
    setEffectsVisible(false);
    _pack = &_placeholder->add<SkelrigElement>(armatureOf(_stickers.front().parent), nullptr,
                                               SkelrigElement::Load::Yes);
    _pack->seekAndPlay("idle");
    playLayoutTweens("pack");
    _loader.loadRewardAssets(_stickers, guarded([this] {
                                 _stickersLoaded = true;
                                 if (_phase == Phase::PackTapped) openPack();
                             }));
}

void RewardsPopup::onPackTapped() {
    _phase = Phase::PackTapped;
    _tapAnywhereText->setVisible(false);
    _stickersLoaded ? openPack() : Celebration::rockWaitingPack(_wiggling, *_placeholder);
}

void RewardsPopup::openPack() {
    _phase = Phase::PackOpening;
    _wiggling.end();
    _placeholder->setRotation(0);
    _pack->seekAndPlay("starPack_open", {.duration = OPENING_SECONDS});
    after(BURST_DELAY, [this] {
        playSound(SoundIds::SOUND_EXPLODE_BIG_CROSS);
        _starsFlash->setVisible(true);
        playLayoutTweens("flash");
    });
    tween(*_pack, FADE_SECONDS).alpha(0).ease(rt::ease::CubicIn).delay(OPENING_SECONDS);
    after(OPENING_SECONDS + FADE_SECONDS, [this] {
        std::exchange(_pack, nullptr)->dispose();
        _tapAnywhereText->setVisible(true);
        _phase = Phase::Stickers;
        revealNext();
    });
}

}  // namespace game
