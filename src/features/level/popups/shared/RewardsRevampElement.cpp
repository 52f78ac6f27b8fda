#include "features/level/popups/shared/RewardsRevampElement.h"

#include "board/definitions/LevelDef.h"
#include "features/level/popups/shared/BonusVideo.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/rewards/RewardElement.h"
#include "features/store/StoreManager.h"
#include "runtime/controls/Group.h"
#include "services/bus/RewardNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/RoundRecord.h"
#include "ui/effects/Lightning.h"

namespace game {

namespace {

constexpr std::string_view GLOW_PREFIX = "vip_background_glow";
constexpr float LIGHTNING_SCALE = 1.1f, LIGHTNING_WAY = 190;
constexpr float WARNING_ALPHA = 0.25f;
constexpr rt::Color WARNING_TINT = 0xff0000, GLOW_NORMAL = 0x2cb4ec, GLOW_HARD = 0xff9a37;

// Prepares a group for `count` items, and returns the width of each.
float prepareRows(rt::Group& group, int count) {
    const float size = group.width() / float(std::clamp(count, 4, 6));
    const bool inFours = count >= RewardsRevampElement::MIN_REWARDS_AMOUNT &&
                         count <= RewardsRevampElement::MAX_REWARDS_AMOUNT;
    const float margin = inFours ? size : 0;
    group.setArrangement({.kind = rt::Arrangement::Flow,
                          .padding = {.left = margin, .right = margin},
                          .hAlign = rt::HAlign::Center,
                          .vAlign = rt::VAlign::Center});
    return size;
}

// Whether the level was a stop on an event's map. The round's record knows this even if the event is over,
// but before a level it still describes the previous round.
bool isStopOfAnEvent(GamePopupType popup) {
    return popup != GamePopupType::PREGAME && !RoundRecord::current().event.empty();
}

}  // namespace

RewardsRevampElement::RewardsRevampElement(const LevelDef& level, Options options)
    : RevampElement(NAME, "rewards_revamp_element"), _options(std::move(options)),
      _rewards(_options.rewards.list(level)),
      _isOnTheMap(level.source.empty() && !isStopOfAnEvent(_options.rewards.parentPopup)) {}

void RewardsRevampElement::bind(rt::Binder& b) {
    RevampElement::bind(b);
    b.need("rewardsBlue", _rewardsBlue);
    b.need("rewardsRed", _rewardsRed);
    b.need("lineBlue", _lineBlue);
    b.need("lineRed", _lineRed);
    b.need("hadBefore", _hadBefore);
    b.need("rewardsContainer", _rewardsContainer);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("keepPlayingLayout", _keepPlayingLayout);
    b.need("oomText", _oomText);
    b.need("lightningsHeader", _lightningsHeader);
    b.need("multiplierHeader", _multiplierHeader);
    b.need("multiplier", _multiplier);
    b.need("multiplierHard", _multiplierHard);
    b.need("bonusContainer", _bonusContainer);
    b.need("bonus", _bonus);
    b.need("warningRed", _warningRed);
    b.need("warningRedGlow", _warningRedGlow);
    b.need("ads", _ads);
    b.need("adsPosition", _adsPosition);
    b.need("lightningsLeft", _lightnings[0].host);
    b.need("lightningsRight", _lightnings[1].host);
}

void RewardsRevampElement::build() {
    RevampElement::build();
    handleAds();
    updateBackground();
    addLightningsEffects();
    setKeepPlayingLayout();
    setRewardsLayout();
    initVersion();
    arrange();
    _warningRed->setVisible(false);
    _warningRedGlow->setVisible(false);
    if (_options.pulse && _rewardsContainer->visible()) startPulse();
    if (_options.shakeRewards) shake(*_rewardsLayout);
}

// ---- contents ----

void RewardsRevampElement::updateBackground() {
    _rewardsRed->setVisible(_options.hard);
    _multiplierHard->setVisible(_options.hard);
    _rewardsBlue->setVisible(!_options.hard);
    _multiplier->setVisible(!_options.hard);
}

void RewardsRevampElement::addLightningsEffects() {
    Lightning::Side place = Lightning::Side::Left;
    for (Side& side : _lightnings) {
        side.glow = &side.host->add<rt::Image>(texture(GLOW_PREFIX));
        side.glow->alignPivot();
        side.glow->setAlpha(0);
        side.glow->setBlendMode(rt::BlendMode::Add);
        side.glow->setTint(_options.hard ? GLOW_HARD : GLOW_NORMAL);
        side.bolt = &side.host->add<Lightning>(_options.hard ? Lightning::RED : Lightning::BLUE,
                                               std::exchange(place, Lightning::Side::Right));
        side.bolt->play();
        side.host->setScale(LIGHTNING_SCALE);
    }
}

void RewardsRevampElement::setRewardsLayout() {
    const float size = prepareRows(*_rewardsLayout, int(_rewards.size()));
    for (const RewardDef& reward : _rewards) {
        auto& icon = _rewardsLayout->add<RewardElement>(reward, RewardElement::LEVEL_LAYOUT);
        icon.scaleToWidth(size);
        icon.image().setName("reward_" + reward.name);  // for tutorials
        icon.amount().setText(rt::numberToText(std::ceil(reward.amount)));
        icon.amount().setVisible(reward.amount >= 2);
        if (!icon.amount().visible() && !countsUp()) icon.image().setX(0);
    }
}

void RewardsRevampElement::setKeepPlayingLayout() {
    if (!_options.keepPlaying) return;
    const KeepPlaying& offer = *_options.keepPlaying;
    const std::string key =
        offer.oomAds ? "keep_playing_ad_tier_1" : "keep_playing_tier_" + std::to_string(offer.numFails);
    const auto item = Singleton::storeManager().getStoreItem("postgame_booster", key);
    if (!item) return;

    const rt::Value& boosters = item->rewards["boosters"];
    const float size = prepareRows(*_keepPlayingLayout, int(boosters.size()) + 1);
    for (const rt::Value& booster : boosters.elements()) {
        const std::string name = booster.toString();
        const RewardDef reward{"postgame_booster", name, "add_powerup_" + name + "_square", 1};
        _keepPlayingLayout->add<RewardElement>(reward, RewardElement::LEVEL_LAYOUT).scaleToWidth(size);
    }
    _keepPlayingLayout->addChild(offer.showMoves(key, offer.oomAds)).scaleToWidth(size);
}

void RewardsRevampElement::resetKeepPlayingLayout() {
    _keepPlayingLayout->removeChildren();
    if (_options.keepPlaying) _options.keepPlaying->oomAds = false;
    setKeepPlayingLayout();
}

void RewardsRevampElement::initVersion() {
    if (!countsUp()) return showMultiplier(bonus());
    for (Side& side : _lightnings) side.bolt->setAlpha(0);
    once(bus(), NotificationType::START_BOUNCE_REWARDS, [this] { countUp(); });
}

void RewardsRevampElement::arrange() {
    const bool hasRewards = _rewardsLayout->numChildren() > 0,
               hasOffer = _keepPlayingLayout->numChildren() > 0;
    const bool empty = !hasRewards && !hasOffer;
    _lineRed->setVisible(empty && _options.hard);
    _lineBlue->setVisible(empty && !_options.hard);
    _hadBefore->setVisible(empty && _isOnTheMap && _options.rewards.attempt == LevelRewards::NO_ATTEMPT);
    _rewardsContainer->setVisible(!empty);
    if (empty) _ads->setY(_adsPosition->y());

    _keepPlayingLayout->setVisible(hasOffer);
    _oomText->setVisible(hasOffer);
    _rewardsLayout->setVisible(hasRewards);
    _lightningsHeader->setVisible(hasRewards);
    _multiplierHeader->setVisible(hasRewards);
    if (hasOffer && !hasRewards) {  // makes room for the caption above the offer
        _keepPlayingLayout->setScale(0.8f);
        _keepPlayingLayout->setY(_keepPlayingLayout->y() + 6);
    }
    if (!hasRewards || !hasOffer) return;

    _oomText->setAlpha(0);
    if (BootstrapConfig::getFeaturesConfig()->keepPlayingExtraMovesMode == "dbAddition") {
        const bool outOfMoves = _options.rewards.parentPopup == GamePopupType::OOM;
        _keepPlayingLayout->setVisible(outOfMoves);
        _rewardsLayout->setVisible(!outOfMoves);
        _lightningsHeader->setVisible(!outOfMoves);  // "Prizes" would be wrong above the moves
        _multiplierHeader->setVisible(!outOfMoves);
        return;
    }
    _keepPlayingLayout->setAlpha(0);
    alternate(true);
}

// ---- animation ----

void RewardsRevampElement::alternate(bool toKeepPlaying) {
    const auto config = FirstTryWinConfigVO::get();
    const auto fade = [&](rt::DisplayObject& object, bool in) -> rt::Tween& {
        return tween(object, config->oomTransitionDuration)
            .alpha(in ? 1 : 0)
            .delay(config->oomChangeDuration);
    };
    fade(*_lightningsHeader, !toKeepPlaying);
    fade(*_multiplierHeader, !toKeepPlaying);
    fade(*_rewardsLayout, !toKeepPlaying);
    fade(*_oomText, toKeepPlaying);
    fade(*_keepPlayingLayout, toKeepPlaying).then([this, toKeepPlaying] { alternate(!toKeepPlaying); });
}

void RewardsRevampElement::startPulse() {
    if (_multiplier->visible()) pulse(*_multiplierHard);
    pulse(*_rewardsRed).count(0, 1, [this](double share) {
        for (Side& side : _lightnings) side.bolt->setTint(rt::mix(rt::WHITE, WARNING_TINT, float(share)));
    });
    _warningRedGlow->setScale(0.95f, 0.9f);
    pulse(*_warningRedGlow).alpha(WARNING_ALPHA).scale(1);
    pulse(*_warningRed).alpha(WARNING_ALPHA).scale(1.05f);
}

void RewardsRevampElement::countUp() {
    float way = LIGHTNING_WAY;
    for (Side& side : _lightnings) {
        tween(*side.host, 1).by(rt::Property::X, std::exchange(way, -way)).endless();
        side.bolt->setAlpha(1);
        tween(*side.bolt, 1).alpha(0).ease(rt::ease::Linear).endless();
        tween(*side.glow, 1)
            .count(1, 0,
                   [glow = rt::Weak<rt::Image>(side.glow)](double left) {
                       glow.get()->setAlpha(float(4 * left));
                       glow.get()->setScale(float(0.75 * left));
                   })
            .ease(rt::ease::CircOut)
            .delay(0.2)
            .endless();
    }

    for (int multiplier = 2; multiplier <= bonus(); ++multiplier) {
        bus().send(NotificationType::REWARD_MULTIPLIER_UPDATE, multiplier);
        const double wait = (multiplier - 1) * RewardElement::MULTIPLIER_STEP_SECONDS;
        after(wait, [this] {
            _bonusContainer->setScale(1.5f);
            tween(*_bonusContainer, 0.4).scale(1).ease(rt::ease::Linear);
        });
        after(wait + RewardElement::MULTIPLIER_TEXT_DELAY,
              [this, multiplier] { showMultiplier(multiplier); });
    }
    after((bonus() - 1) * RewardElement::MULTIPLIER_STEP_SECONDS,
          [] { bus().send(NotificationType::REWARDS_BOUNCE_FINISH); });
}

void RewardsRevampElement::showMultiplier(int multiplier) {
    _bonus->setText("x" + std::to_string(multiplier));
}

int RewardsRevampElement::bonus() const {
    const int attempt = _options.rewards.attempt;
    return attempt == 1 || attempt == 2 ? 4 - attempt : 1;
}

// ---- the bonus video ----

void RewardsRevampElement::handleAds() {
    _ads->setVisible(_options.videoAds && BootstrapConfig::getFeaturesConfig()->post_game_video_ad_reward &&
                     Singleton::adVideoManager().canShowAd(BonusVideo::ZONE));
    tap(_ads, [this] { onAddReward(); });
    on(bus(), NotificationType::REWARD_VIDEO_FAIL, [this] { _ads->setTouchable(true); });
}

void RewardsRevampElement::onAddReward() {
    const auto reward = BonusVideo::drawReward();
    if (!reward) return _ads->setVisible(false);
    if (Singleton::networkAvailable()) {
        _ads->setTouchable(false);
        send(VIDEO_REQUESTED);
    }
    BonusVideo::play(*reward, guarded([this] { _ads->setVisible(false); }));
}

}  // namespace game
