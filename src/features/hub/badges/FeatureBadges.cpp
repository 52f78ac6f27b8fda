#include "features/hub/badges/FeatureBadges.h"

#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/cascade/CascadeSalesTracking.h"
#include "features/events/cascade/FrameReels.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/RaceEventTracking.h"
#include "features/events/race/popups/RacePopups.h"
#include "features/heist/HeistManager.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/Narrative.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

using namespace NotificationType;

// ---- the heist ----

void HeistBadge::setImage() {
    TimeBadge::setImage();
    showImage("Heist");
}

double HeistBadge::getTimeLeft() const {
    return Singleton::heistManager().freeHeistTimeLeft();
}

void HeistBadge::onBadgeClicked() {
    turnOffMarks();
    Singleton::heistManager().showEntrance();
}

// ---- the timed sale ----

void SaleBadge::init() {
    _colorType = "special";
    TimeBadge::init();
    _badgeAnimator->specialParticles(*_specialBackBurst, *_specialParticlesAnim);
    on(bus(), REFRESH_CRM_SALE_BADGE, [this] {
        clearTimer();
        hideImages();
        outAnimation();
    });
}

void SaleBadge::setImage() {
    TimeBadge::setImage();
    showImage("Sale");
}

double SaleBadge::getTimeLeft() const {
    return Singleton::crmManager().expireAt() - rt::now();
}

double SaleBadge::getTimeToHurry() const {
    return MainMapConfigVO::get()->hurryUpTimeSaleInMillisecs / 1000;
}

void SaleBadge::onBadgeClicked() {
    turnOffMarks();
    trackTap(getId());
    Singleton::crmManager().onSaleBadgeClick();
}

// ---- the cascade of offers ----

void CascadeSalesBadgeElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("lightingLeft", _lightingLeft);
    b.need("lightingRight", _lightingRight);
    b.need("glow1", _glow1);
    b.need("glow2", _glow2);
    b.need("bundle", _bundle);
    b.need("saleImage", _saleImage);
}

void CascadeSalesBadgeElement::build() {
    UIBuilderUIElement::build();
    _saleImage->setVisible(CascadeSalesConfigVO::get()->saleBadge);
    _lightingLeft->add<LightingFrameReel>();
    _lightingRight->add<LightingFrameReel>();
    const auto breathe = [this](rt::Image& light, double seconds, float bright, float dim) {
        tween(light, seconds)
            .from(rt::Property::Alpha, bright)
            .alpha(dim)
            .ease(rt::ease::Linear)
            .yoyo()
            .endless();
    };
    breathe(*_glow2, 2.3, 0.99f, 0.1f);
    breathe(*_bundle, 3, 0.39f, 0.2f);
    breathe(*_glow1, 2, 0.99f, 0.1f);
}

void CascadeSalesBadge::init() {
    TimeBadge::init();
    CascadeSalesTracking::trackEventShown();
}

void CascadeSalesBadge::setImage() {
    TimeBadge::setImage();
    replacePlaceholder(rt::make<CascadeSalesBadgeElement>());
}

// The server may end a sale or a race, or move its end, while home is open.
double CascadeSalesBadge::getTimeLeft() const {
    return double(CascadeSalesSetup::isActive() ? *CascadeSalesSetup::getActiveEventInstance()->endTime : 0) -
           rt::now();
}

void CascadeSalesBadge::onBadgeClicked() {
    CascadeSalesTracking::trackEventClick();
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->insertFirstInQueue();
    NamedPopups::queueFirst("CascadeSalesMainPopupHM");
}

// ---- the daily wheel ----

void DailyWheelBadge::setImage() {
    BaseBadge::setImage();
    showImage("Wheel");
}

void DailyWheelBadge::initListeners() {
    BaseBadge::initListeners();
    once(bus(), DAILY_WHEEL_CLAIMED, [this] { once(bus(), POPUP_QUEUE_EMPTY, [this] { outAnimation(); }); });
}

void DailyWheelBadge::onBadgeClicked() {
    turnOffMarks();
    trackTap(getId());
    if (NamedPopups::display("DailyWheelPopup")) _fullBadge->setTouchable(false);
}

// ---- the race ----

namespace {

struct RaceBadgeHistory : rt::Object {
    static constexpr rt::Name NAME = "RaceBadgeHistory";
    bool reported = false;
};

}  // namespace

void RaceEventBadge::build() {
    TimeBadge::build();
    on(bus(), REMOVE_RACE_BADGE, [this] { outAnimation(); });
    on(bus(), BADGE_UPDATE_NOTIFICATION_MARK, [this] { turnOffMarks(); });
}

void RaceEventBadge::init() {
    TimeBadge::init();
    if (!std::exchange(Singleton::service<RaceBadgeHistory>().reported, true))
        RaceEventTracking().trackEventShown();
    const RaceEventPersistence& race = RaceEventPersistence::getInstance();
    if (!race.isRoundActive() && race.getIntroSeen()) useNotificationMark();
}

void RaceEventBadge::setImage() {
    TimeBadge::setImage();
    replacePlaceholder(rt::make<rt::Image>(texture("raceEvent_icon")));
}

double RaceEventBadge::getTimeLeft() const {
    const auto run = RaceEventSetup().getInstanceFinder().getEventInstanceWithId(_instance.id);
    return (run ? run->endTime : 0) - rt::now();
}

void RaceEventBadge::onBadgeClicked() {
    RaceEventTracking().trackEventClick();
    if (RaceEventPersistence::getInstance().isRoundActive())
        RaceEventMainPopupFactory().getMainPopup()->insertFirstInQueue();
    else if (getTimeLeft() < 0)
        rt::make<RaceEventFinishedPopup>()->insertFirstInQueue();
    else
        rt::make<RaceEventStartRacePopup>(RaceEventStartRacePopup::Streak::IfWon)->insertFirstInQueue();
}

// ---- quests ----

void QuestBadge::init() {
    BaseBadge::init();
    if (Singleton::questManager().hasUnclaimedQuest()) useCheckMark();
    on(bus(), CLOSE_POPUP, [this] {  // a popup may have finished or claimed a quest
        if (!Singleton::questManager().hasUnclaimedQuest()) return turnOffMarks();
        if (!isTicked()) useCheckMark(When::Direct);
    });
}

// The quests' tutorial finds its targets by these names.
void QuestBadge::setImage() {
    BaseBadge::setImage();
    showImage("Quest");
    if (rt::DisplayObject* target = find("tutorial")) target->setName("questTutorial");
    if (rt::DisplayObject* hand = find("handReference")) hand->setName("questHandReference");
}

void QuestBadge::onBadgeClicked() {
    turnOffMarks();
    trackTap(getId());
    NamedPopups::display("BottomHUDPopup", {.subject = "quests"});
}

// ---- the seasonal story ----

void NarrativeSeasonBadge::init() {
    TimeBadge::init();
    const SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    if (story.canContinueStory() || story.hasUnclaimedQuest()) useNotificationMark();
    on(bus(), NARRATIVE_SEASON_CLAIM, [this] { outAnimation(); });
}

void NarrativeSeasonBadge::setImage() {
    TimeBadge::setImage();
    showImage("NarrativeSeason");
    part<rt::Image>(*this, "narrativeImage")
        .setTexture(texture("narrative_bibbo_" + Singleton::seasonalNarrativeManager().getSeasonalSkin()),
                    rt::Image::Fit::KeepSize);
}

void NarrativeSeasonBadge::placeBadge(bool animateIn) {
    TimeBadge::placeBadge(animateIn);
    SeasonalNarrativeManager& story = Singleton::seasonalNarrativeManager();
    if (story.getTokensToShow() == 0) return;
    floatGain("token_" + story.getSeasonalSkin(),
              story.getTokensToShow() * Singleton::user().lastLevelEarnedStars);
    story.resetTokensToShow();
}

double NarrativeSeasonBadge::getTimeLeft() const {
    const SeasonalRef season = Singleton::seasonalNarrativeManager().currentSeasonalSeason();
    return season ? double(season->endTime) - rt::now() : -1;
}

void NarrativeSeasonBadge::onBadgeClicked() {
    turnOffMarks();
    NamedPopups::queue("NarrativeQuestMainPopup");
    trackTap(getId());
}

}  // namespace game
