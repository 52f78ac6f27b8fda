#include "features/level/popups/classic/RegularPlayLevelPopup.h"

#include "features/events/EventManager.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/popups/before/Pregame.h"
#include "features/level/popups/classic/FirstTryHeaderElement.h"
#include "features/level/popups/wheels/HardLevelWheel.h"
#include "features/lives/OutOfLivesPopUp.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/social/FacebookManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/identity/SIWAManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/offers/PregameOfferElement.h"
#include "services/SessionFlagsVO.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

constexpr std::string_view RESET_ZONE = "ftwReset";
constexpr float FIRE_MARGIN = 5, DROP_WITHOUT_OFFER = 100;

rt::Value videoProperty(std::string_view name) {
    return Singleton::adVideoManager().getAdPropertyConfig(Pregame::VIDEO_ZONE, name);
}

// Not a member function: the player has paid for the reset, so it must happen even if the popup is already
// gone.
void resetFirstTry(int levelId) {
    User& user = Singleton::user();
    user.levelAttemptsReset(levelId);
    user.setLevelScore(levelId, 0);
    user.setLevelValue("statsAttempts", levelId, 0);
    user.setLevelValue("statsFirstWinAttempt", levelId, 0);
    bus().send(NotificationType::FIRST_TRY_WIN_RESET, levelId);
}

const PopupClasses::Entry ENTRY{RegularPlayLevelPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<RegularPlayLevelPopup>(LevelPopup::levelOf(context),
                                                                           Pregame::requestOf(context));
                                }};

}  // namespace

void RegularPlayLevelPopup::bind(rt::Binder& b) {
    BasePlayLevelPopup::bind(b);
    b.need("ad_button", _ad_button);
    b.need("button_facebook_share", _button_facebook_share);
    b.need("superhard_icon", _superhard_icon);
    b.need("spin_banner", _spin_banner);
    b.need("header", _header);
    b.need("frame", _frame);
    b.need("normalFrame", _normalFrame);
    b.need("hardLevelIcon", _hardLevelIcon);
    b.need("hardLevelText", _hardLevelText);
    b.need("adRewardIcon", _adRewardIcon);
    b.need("newVersionAdButton", _newVersionAdButton);
    b.need("oldVersionAdButton", _oldVersionAdButton);
    b.need("weekendLeagueWinStreakText", _weekendLeagueWinStreakText);
    b.need("firstTryHeaderContainer", _firstTryHeaderContainer);
    b.need("firstTryResetButton", _firstTryResetButton);
    b.need("firstTryPurchaseContainer", _firstTryPurchaseContainer);
    b.need("firstTryPurchaseButton", _firstTryPurchaseButton);
    b.need("firstTryIcon", _firstTryIcon);
    b.need("firstTryPriceText", _firstTryPriceText);
    b.need("resetCloseButton", _resetCloseButton);
    b.maybe("vessaPreGameIcon", _vessaPreGameIcon);
    b.maybe("pregameOfferPosition", _pregameOfferPosition);
    for (std::size_t i = 0; i < 3; ++i) {
        b.need("level_star_filled" + std::to_string(i), _stars[i]);
        b.need("popup_star_slot_hard_" + std::to_string(i), _starSlots[i]);
    }
}

void RegularPlayLevelPopup::init() {
    BasePlayLevelPopup::init();
    addParticleField();
    offerVideoBooster();
    const bool connected =
        Singleton::socialInterface().isFacebookConnected() || Singleton::siwaManager().isAppleConnected();
    _button_facebook_share->setVisible(!connected && !_ad_button->visible());
    if (!hasSideButton()) centre(*_button_next);
    tap(_button_facebook_share, [this] { onRightBtnClick(); });
    on(FacebookManager::instance(), SocialEventType::LOGIN, [this] { onFBConnected(); });

    showStars();
    setCollectionPieces();
    setBackground();
    showHardTreatment();
    applyEventLayoutChanges();
    addPregameOfferElement();
    setFirstTryWinVisuals();
}

void RegularPlayLevelPopup::centre(rt::DisplayObject& part) const {
    part.setX(_frame->bounds().center().x);
}

void RegularPlayLevelPopup::showStars() {
    const int earned = _levelDef.scoreThreshold(Singleton::user().getLevelScore(_levelDef.numericId));
    for (int i = 0; rt::Image * star : _stars) star->setVisible(i++ < earned);
}

// The layout is that of a super hard level. For other levels, some of its parts are hidden or replaced.
void RegularPlayLevelPopup::showHardTreatment() {
    const bool hard = _isHard && hardLevelsSpin();
    _frame->setVisible(hard);
    _normalFrame->setVisible(!hard);
    _superhard_icon->setVisible(hard);
    _spin_banner->setVisible(HardLevelWheel::isToBeWon(_levelDef.numericId));
    if (!hard) {
        for (rt::Image* slot : _starSlots)
            slot->setTexture(texture("popup_star_slot"), rt::Image::Fit::KeepSize);
        _header->setTexture(texture("header_bg"), rt::Image::Fit::KeepSize);
    } else if (_levelTreatment == HardLevelDataVO::HARD) {
        _hardLevelIcon->setTexture(texture("hard_art_icon"), rt::Image::Fit::KeepSize);
        _hardLevelText->setText(localized("superhard_level_ui_tag"));
    } else if (_levelTreatment == HardLevelDataVO::SUPER_HARD) {
        rt::Container& holder = *_button_next->parent();
        holder.addChildAt(*_particleField, holder.indexOf(*_button_next));
        const rt::Rect button = _button_next->boundsIn(*_particleField);
        Singleton::particleEffects().activatePresetLineEffects(
            *_particleField, {button.x - FIRE_MARGIN, button.center().y},
            {button.right() + FIRE_MARGIN, button.center().y},
            {"hardPlayButtonFire", "hardPlayButtonParticles"});
    }
}

void RegularPlayLevelPopup::applyEventLayoutChanges() {
    if (!_vessaPreGameIcon) return;
    const auto step =
        _playButtonImage ? Singleton::eventManager().weekendLeagueStep(_levelDef.numericId) : std::nullopt;
    _vessaPreGameIcon->setVisible(step.has_value());
    if (!step) return;
    _weekendLeagueWinStreakText->setText(Singleton::textManager().getText("weekend_league_streak", *step));
    _playButtonImage->setTexture(texture("preGameButton_wleagues"), rt::Image::Fit::KeepSize);
}

void RegularPlayLevelPopup::addPregameOfferElement() {
    const rt::Value offer = Singleton::criteriaManager().isValidCriteria("offers", "pregameOffer");
    if (!offer.has("sku") || !_pregameOfferPosition) return;
    const auto bundle = Singleton::storeManager().getStoreItem(StoreManager::BUNDLE, offer["sku"].text());
    if (!bundle) return;
    auto& element = _pregameOfferPosition->parent()->add<PregameOfferElement>(
        guarded([this] { _sprite->setY(_sprite->y() + DROP_WITHOUT_OFFER); }));
    element.init({*bundle});
    element.alignPivot(0.5f, 0);
    element.setPosition(_pregameOfferPosition->position());
}

// ---- playing, and signing in ----

void RegularPlayLevelPopup::onLeftBtnClick() {
    if (Singleton::lifeManager().numLife() > 0) return BasePlayLevelPopup::onLeftBtnClick();
    if (!beginLeaving()) return;
    closePopUp();
    rt::make<OutOfLivesPopUp>("event")->displayPopUp();
}

void RegularPlayLevelPopup::onRightBtnClick() {
    _accountChange.cancel();
    _accountChange = once(bus(), rt::CHANGE, [this] { onUserDataChange(); });
    FacebookManager::instance().loginWithCallback({.source = "social_connect_from_high_score"}, [](auto) {});
}

void RegularPlayLevelPopup::onFBConnected() {
    _button_facebook_share->setVisible(false);
    if (!hasSideButton()) centre(*_button_next);
}

// ---- a booster for a video ----

void RegularPlayLevelPopup::offerVideoBooster() {
    _ad_button->setVisible(Pregame::offersVideoBooster(_levelDef.numericId, _levelDef.pregame_boosters));
    if (!_ad_button->visible()) return;
    tap(_ad_button, [this] { onVideo(); });
    addQuestBoostBadge(_boostAdCollectionContainer);
    const bool cycles = videoProperty("tweenEffect").toBool();
    _oldVersionAdButton->setVisible(!cycles);
    _newVersionAdButton->setVisible(cycles);
    if (cycles) cycleAdRewardIcon(videoProperty("animationSpeed").toDouble(1));
}

void RegularPlayLevelPopup::cycleAdRewardIcon(double seconds) {
    tween(*_adRewardIcon, seconds).alpha(0).delay(seconds).then([this, seconds] {
        const std::vector<std::string>& boosters = _levelDef.pregame_boosters;
        _adRewardIcon->setTexture(
            texture(rewardNamed(boosters[_currentAdRewardIcon++ % boosters.size()], 1).asset),
            rt::Image::Fit::KeepSize);
        tween(*_adRewardIcon, seconds).alpha(1).then([this, seconds] { cycleAdRewardIcon(seconds); });
    });
}

void RegularPlayLevelPopup::onVideo() {
    const auto booster = PreLevelBoosters::selectBoosterWithProbability(videoProperty("boosterTypes"));
    if (!booster) return;
    const auto paid = [name = *booster, weak = rt::Weak<RegularPlayLevelPopup>(this)] {
        const auto popup = weak.lock();
        if (!popup || popup->isLeaving())
            return Singleton::user().adjustBooster(User::PREGAME_BOOSTER, name, 1);
        popup->prelevelBoosters->incrementBoosterFromAdVideo(name);
        const auto play = [weak] { weak.with([](RegularPlayLevelPopup& open) { open.onLeftBtnClick(); }); };
        rt::make<RewardPopup>(rewardNamed(name, 1), RewardPopup::Options{.onClose = play})->displayPopUp();
    };
    Singleton::adVideoManager().playVideo(paid, Pregame::VIDEO_ZONE, rewardNamed(*booster, 1).name, 1);
}

// ---- the first try ----

void RegularPlayLevelPopup::setFirstTryWinVisuals() {
    _firstTryResetButton->setVisible(false);
    _firstTryPurchaseContainer->setVisible(false);
    const rt::Value rule = Singleton::criteriaManager().isValidCriteria("features", "firstTryWin");
    if (rule.isNothing()) return;
    _firstTryAdRange = rule["adRange"].toInt();
    _firstTryStoreObject =
        Singleton::storeManager().getStoreItem(rule["coinsRetry"].text(), rule["coinsRetry"].text());
    showFirstTryHeader();

    const User& user = Singleton::user();
    _firstTryResetButton->setVisible(user.getLevelValue("statsFirstWinAttempt", _levelDef.numericId) > 1 &&
                                     !user.getLevelValue("statsAttempts_reset", _levelDef.numericId));
    tap(_firstTryResetButton, [this] { showResetChoice(true); });
    tap(_resetCloseButton, [this] { showResetChoice(false); });
    tap(_firstTryPurchaseButton, [this] { _resetsForAVideo ? onFirstTryResetVideo() : onPurchaseRetry(); });
}

void RegularPlayLevelPopup::showFirstTryHeader() {
    const User& user = Singleton::user();
    const int firstWin = user.getLevelValue("statsFirstWinAttempt", _levelDef.numericId);
    if (firstWin > 2 || (firstWin == 0 && user.getLevelValue("statsAttempts", _levelDef.numericId) >= 2))
        return;
    _firstTryHeaderContainer->removeChildren();
    _firstTryHeaderContainer->add<FirstTryHeaderElement>(
        _levelDef, FirstTryHeaderElement::Options{firstWin, _normalFrame->visible()});
    _header->setVisible(false);
    for (const auto& replaced : {_stars, _starSlots})
        for (rt::Image* star : replaced) star->setVisible(false);
}

void RegularPlayLevelPopup::showResetChoice(bool open) {
    _firstTryResetButton->setVisible(!open);
    _firstTryPurchaseContainer->setVisible(open);
    if (!open) return;
    _resetsForAVideo = Singleton::adVideoManager().canShowAd(RESET_ZONE) &&
                       Singleton::user().unlockedLevelId() - _firstTryAdRange >= _levelDef.numericId;
    _firstTryIcon->setTexture(texture(_resetsForAVideo ? "icon_adsense_small" : "coin"),
                              rt::Image::Fit::KeepSize);
    _firstTryPriceText->setText(_resetsForAVideo       ? localized("button_watch")
                                : _firstTryStoreObject ? std::to_string(_firstTryStoreObject->price())
                                                       : "");
}

void RegularPlayLevelPopup::onFirstTryResetVideo() {
    Singleton::adVideoManager().playVideo(
        [levelId = _levelDef.numericId, weak = rt::Weak<RegularPlayLevelPopup>(this)] {
            resetFirstTry(levelId);
            weak.with([](RegularPlayLevelPopup& popup) { popup.afterReset(); });
        },
        RESET_ZONE, RESET_ZONE, 1);
}

void RegularPlayLevelPopup::onPurchaseRetry() {
    if (!_firstTryStoreObject) return;
    Singleton::purchaseFlowManager().buy(
        *_firstTryStoreObject,
        [levelId = _levelDef.numericId, weak = rt::Weak<RegularPlayLevelPopup>(this)](bool bought) {
            if (!bought) return;
            resetFirstTry(levelId);
            Singleton::user().setFeatureData("FirstTryWin", "retriesInLevel." + std::to_string(levelId),
                                             true);
            weak.with([](RegularPlayLevelPopup& popup) { popup.afterReset(); });
        });
}

void RegularPlayLevelPopup::afterReset() {
    _firstTryPurchaseContainer->setVisible(false);
    _firstTryResetButton->setVisible(false);
    if (_levelDef.source.empty() && Singleton::sessionFlags().minimapCurrentFlow.empty())
        showFirstTryHeader();
}

}  // namespace game
