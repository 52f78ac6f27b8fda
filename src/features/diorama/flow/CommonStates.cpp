#include "features/diorama/flow/CommonStates.h"

#include "features/diorama/page/DioramaExtraEventPanel.h"
#include "features/diorama/scene/DioramaFlyingAnimations.h"
#include "features/events/EventManager.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/popups/RacePopups.h"
#include "features/hub/MainMapLevelButton.h"
#include "features/hub/badges/BadgesContainer.h"
#include "features/level/MatchStarter.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/DeepLink.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/store/platform/StoreWrapper.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Touch.h"
#include "services/ScreenID.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "ui/phone/PhoneSheet.h"
#include "ui/popups/NamedPopups.h"

#include <algorithm>

namespace game {
namespace {

using namespace NotificationType;

constexpr std::string_view ARRIVAL = "Arrival", RACE_INTRO = "raceIntro", RACE_START = "raceStart";
constexpr double TIME_TO_MOVE_UP = 0.5;  // until the badges below a removed one have moved up

// Outlives the hub, which is built anew each time the player comes home.
struct HubSession : rt::Object {
    static constexpr rt::Name NAME = "HubSession";
    static HubSession& get() { return Singleton::service<HubSession>(); }

    bool badgesLoaded = false;
    std::set<std::string, std::less<>> badgesShown;  // ids of the badges shown at the last arrival

    // About the current arrival
    int unaskedPopups = 0;  // popups that earlier steps opened without a tap by the player
    bool playsOn = false;   // start a level after the popups
};

// The most popups that may open by themselves at one arrival: one for a beginner, later two, and three at a
// day's first arrival. Tutorials do not count.
int mostUnaskedPopups() {
    constexpr int TWO_FROM_LEVEL = 24;
    const User& user = Singleton::user();
    const bool isFirstToday = user.getPopupShownTime(ARRIVAL) * 1000 < rt::runtime().time().localMidnight();
    return user.unlockedLevelId() < TWO_FROM_LEVEL ? 1 : isFirstToday ? 3 : 2;
}

bool campaignIsShowing() {
    return Singleton::crmManager().hasPopup();
}

void beginAnArrival() {
    Singleton::popupFlowManager().beginAnArrival();
    HubSession::get().unaskedPopups = 0;
    HubSession::get().playsOn = false;
}

void playOn() {
    HubSession::get().playsOn = true;
}

template <class Popup> int queueForARacer(const rt::Ref<Popup>& popup, rt::Action shown = nullptr) {
    popup->playLevel = playOn;
    popup->insertFirstInQueue(std::move(shown));
    return 1;
}

// True until the player has confirmed the race's introduction. Closing it unread is not enough.
bool isTheRaceNew() {
    return !RaceEventPersistence::getInstance().getIntroSeen() && RaceEventSetup().canBeginARound();
}

// Only online: offline the race cannot be ended, and its popup would open at every arrival.
bool isTheRaceToBeEnded() {
    return Singleton::networkAvailable() && RaceEventSetup().isDecided();
}

bool isTimeForASale() {
    const PopupFlowManager& popups = Singleton::popupFlowManager();
    const bool isTheRaceToBeIntroduced =
        RaceEventSetup::isActiveAndLoaded() && isTheRaceNew() && !popups.isShown(RACE_INTRO);
    return popups.isTimeForASale() && !isTheRaceToBeIntroduced && !isTheRaceToBeEnded();
}

// Returns how many popups the player will see. The race's introduction counts as two, because it leads to the
// main popup.
int queueRacePopup() {
    const RaceEventPersistence& race = RaceEventPersistence::getInstance();
    PopupFlowManager& popups = Singleton::popupFlowManager();
    if (isTheRaceNew()) {
        const auto intro = rt::make<RaceEventIntroPopup>();
        intro->playLevel = playOn;
        // If the player closes the introduction unread, the race's main popup does not open, and another
        // popup may take its place.
        intro->setExitCallback([] {
            if (isTheRaceNew()) --HubSession::get().unaskedPopups;
        });
        return popups.offer(std::string(RACE_INTRO), intro, PopupFlowManager::Place::First) ? 2 : 0;
    }

    const bool isOver = isTheRaceToBeEnded();
    if (!isOver && popups.hasAnIntroduction()) return 0;

    const double chance = popups.isShown(RACE_START) ? RaceEventConfigVO::get()->startPopupChance : 1;
    if (RaceEventSetup().canBeginARound() && rt::runtime().random().uniform() <= chance) {
        return queueForARacer(rt::make<RaceEventStartRacePopup>(RaceEventStartRacePopup::Streak::IfWon),
                              [&popups] { popups.setShown(RACE_START); });
    }
    // If the win also reached a goal of the streak event, home shows the goal, and the race's popup waits for
    // the next win.
    const EventDef* streak = Singleton::eventManager().runningStreak();
    const bool hasSailed = race.getUserLevelsBeatenSeen() != race.getUserLevelsBeaten();
    const bool isTheBoatsTurn = hasSailed && !(streak && EventWinStreakDef::hasNewsOfAGoal(*streak));
    if (!isTheBoatsTurn && !isOver) return 0;
    return queueForARacer(RaceEventMainPopupFactory().getMainPopup());
}

}  // namespace

void DioramaLevelWinState::execute() {
    const int level = Singleton::user().unlockedLevelId();
    if (!Singleton::user().showWinAnimation) {
        _levelButton.setButtonLayout(level);
        return continueWithFlow();
    }
    const int before = RoundRecord::current().frontier();
    _levelButton.setButtonLayout(before);
    // A deep link may move the flow on during this delay. The stars fly all the same, and when they have
    // landed, the flow returns to the step after this one.
    after(START_DELAY, [this, level, before] {
        Singleton::user().showWinAnimation = false;
        _stars.makeAnimations();  // reports this step as done
        if (before != level) _levelButton.animateButton(before);
    });
}

void PendingPurchasesState::execute() {
    IStore* store = StoreWrapper::store();
    if (!store) return continueWithFlow();

    _delivered = 0;
    _waiting.on(*store, StoreEvent::PURCHASE_FULFILLED, [this] { ++_delivered; });
    store->executePendingPurchases();
    _waiting.end();
    _delivered == 0 ? continueWithFlow() : continueAfterPopups();
}

void DeepLinkState::build() {
    on(bus(), ACTIVATE, [this] { _fromBackground = true; });
    on(bus(), DEACTIVATE, [this] { _fromBackground = false; });
    on(bus(), DEEP_LINK_EXECUTE, [this] {
        if (!_fromBackground || ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) return;
        _fromBackground = false;
        execute();
    });
}

void DeepLinkState::execute() {
    releaseHub();
    DeepLinkCommand& command = DeepLinkCommand::getInstance();
    if (!command.shouldProcess()) return continueWithFlow();

    command.commandProcessed();
    if (const auto processor =
            DeepLinkActionProcessorFactory::getProcessor(command.getValue(DeepLinkConst::ACTION)))
        processor->process(command.getState());
    if (!anyPopup()) return continueWithFlow();
    afterPopups([this] { continueWithFlowAfterDeepLink(); });
}

// The player may not be looking at home: a deep link can start this step during a tutorial, and a popup can
// lead to the shop. Then the sale, the race and the other popups wait until the player is back at home.
void CascadeSalesState::execute() {
    if (!PopupFlowManager::isHomeInView()) return continueWithFlow();
    if (!_executed) beginAnArrival();
    if (!std::exchange(_executed, true) && CascadeSalesSetup::isActiveAndLoaded()) {
        const auto& record = CascadeSalesPersistence::getInstance();
        if (record.getEventInited() && !record.getEventShown() && isTimeForASale()) {
            ++HubSession::get().unaskedPopups;
            NamedPopups::queueFirst("CascadeSalesMainPopupHM");  // the popup itself notes that it was shown
        }
    }
    continueAfterPopups();
}

void RaceEventState::execute() {
    if (!PopupFlowManager::isHomeInView()) return continueWithFlow();
    if (RaceEventSetup::isActiveAndLoaded() && !std::exchange(_executed, true))
        HubSession::get().unaskedPopups += queueRacePopup();
    continueAfterPopups();
}

void PopupFlowState::execute() {
    releaseHub();
    if (!anyPopup() || _popupFlowMade) bus().send(POPUP_QUEUE_EMPTY);
    if (PopupFlowManager::isHomeInView() && !std::exchange(_popupFlowMade, true)) {
        const HubSession& session = HubSession::get();
        Singleton::popupFlowManager().afterMapReady(mostUnaskedPopups() - session.unaskedPopups,
                                                    session.playsOn);
        Singleton::user().recordPopupShownTime(ARRIVAL);
        bus().send(ARRIVAL_POPUPS_CHOSEN);
    }
    afterPopups([this] {
        if (std::exchange(HubSession::get().playsOn, false) && PopupFlowManager::isHomeInView())
            DisplayPreGamePopupUI(Singleton::user().unlockedLevelId()).displayPopup();
        continueWithFlow();
    });
}

void CRMState::build() {
    once(bus(), SHOW_CRM_POPUP, [this] { bus().send(CRM_MAP_LOADED, _promoPlace); });
}

void CRMState::execute() {
    _waiting.on(bus(), CLOSE_CRM_POPUP, [this] { continueWithFlow(); });
    waitWhile(&campaignIsShowing, [this] { continueWithFlow(); });
}

BadgesState::BadgesState(FlowReport report)
    : IDioramaFlowState(DioramaAnimationOrder::BADGES_ANIMATION, report),
      _order(MainMapConfigVO::get()->badgesOrder, _scheduler) {}

bool BadgesState::badgesLoaded() {
    return HubSession::get().badgesLoaded;
}

void BadgesState::postInit(rt::Container& parent) {
    if (DioramaExtraEventPanel::isConfigured()) _featuredPanel = &parent.add<DioramaExtraEventPanel>(_order);
    for (BadgesContainer*& column : _columns) column = &parent.add<BadgesContainer>(1.f, 1.f);
    if (badgesLoaded()) addBadgesToContainers();
}

void BadgesState::setRoom(const rt::Rect& topBar, rt::Rect room) {
    if (_featuredPanel) {
        _featuredPanel->setScale(0.45f * topBar.width / _featuredPanel->localBounds().width);
        _featuredPanel->setPosition(topBar.x + 0.025f * topBar.width, 1.1f * topBar.height);
        const float top = std::max(room.y, _featuredPanel->bounds().bottom());
        room = rt::Rect::between(room.x, top, room.right(), room.bottom());
    }
    const float width = topBar.width / 5, margin = 0.05f * width;
    for (BadgesContainer* column : _columns) column->resize(width, room.height);
    _columns[0]->setPosition(room.x + margin, room.y);
    _columns[1]->setPosition(room.right() - margin - width, room.y);
}

void BadgesState::addBadgesToContainers() {
    _shownBefore = std::exchange(HubSession::get().badgesShown, {});
    for (BadgesContainer* column : _columns) column->removeAllBadges();
    _badges.clear();
    _order.resetIndex();
    fillFreePlaces();
}

// There may be more badges than places. The next one is added when another has left.
void BadgesState::fillFreePlaces() {
    const auto most = std::size_t(2 * MainMapConfigVO::get()->maxBadgesPerContainer);
    const auto sideBefore = Singleton::localPersist().localData().badgeSides;

    std::erase_if(_badges, [](const rt::Ref<IBadge>& badge) { return badge->hasLeft(); });
    const std::size_t placed = _badges.size();
    for (int i = 0; i < _order.badgesLength() && _badges.size() < most; ++i)
        if (rt::Ref<IBadge> badge = _order.getNextBadge()) _badges.push_back(std::move(badge));
    std::array<int, 2> standing{};
    for (const rt::Ref<IBadge>& badge : _badges)
        if (const auto before = sideBefore.find(std::string(badge->getId())); before != sideBefore.end())
            ++standing[before->second];

    // A known badge keeps its side, also after a restart; a new one goes to the emptier side.
    std::map<std::string, bool> sides;
    for (std::size_t i = 0; i < _badges.size(); ++i) {
        const rt::Ref<IBadge> badge = _badges[i];
        const std::string id(badge->getId());
        const auto before = sideBefore.find(id);
        const bool isNew = before == sideBefore.end();
        const bool side = isNew ? standing[1] < standing[0] : before->second;
        if (isNew) ++standing[side];
        sides.emplace(id, side);
        if (i < placed) continue;
        _columns[side]->addBadge(badge);
        badge->setPosition(side);
        badge->placeBadge(!_stateExecuted && !_shownBefore.contains(id));
        on(*badge, IBadge::LEFT, [this] { after(TIME_TO_MOVE_UP, [this] { fillFreePlaces(); }); });
        HubSession::get().badgesShown.insert(id);
    }
    if (sides != sideBefore)
        Singleton::localPersist().edit([&sides](LocalData& data) { data.badgeSides = sides; });
}

void BadgesState::execute() {
    // This step disables all buttons, so it waits until no popup, campaign or phone dialog needs them.
    waitWhile([] { return anyPopup() || campaignIsShowing() || PhoneSheet::isAsking(); },
              [this] {
                  bus().send(SCREEN_BLOCK);
                  bus().send(START_SCROLLING_SCREEN);
                  if (!std::exchange(HubSession::get().badgesLoaded, true)) addBadgesToContainers();
                  if (std::exchange(_stateExecuted, true)) return continueWithFlow();
                  _scheduler->executeBehaviours(_waiting.guarded([this] { continueWithFlow(); }));
                  letATapEndTheWait();
                  // Without badges there is no animation to wait for.
                  if (HubSession::get().badgesShown.empty()) continueWithFlow();
              });
}

// Lets a tap end the wait while the badges finish their animation. If a tutorial follows, the wait cannot be
// skipped, because the tutorial needs the badges in place.
void BadgesState::letATapEndTheWait() {
    if (Singleton::tutorialManager().isAvailable(TutorialManager::MAP)) return;
    _waiting.on(rt::runtime().stage(), rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase == rt::TouchPhase::Ended) continueWithFlow();
    });
}

// If a popup or a campaign has opened meanwhile, the tutorials wait until it closes. The buttons that were
// disabled for the badges are enabled again, so that the player can close it.
void TutorialManagerStep::execute() {
    constexpr auto hasCompany = [] { return anyPopup() || campaignIsShowing(); };
    if (hasCompany()) {
        releaseHub();
        bus().send(END_SCROLLING_SCREEN);
    }
    waitWhile(hasCompany, [this] { teach(); });
}

// The tutorials point at parts of home, so on another page they wait for the next arrival.
void TutorialManagerStep::teach() {
    if (!PopupFlowManager::isAtHome() || Singleton::tutorialManager().started()) return continueWithFlow();
    Singleton::tutorialManager().onMapReady(_waiting.guarded([this] { continueWithFlow(); }));
}

}  // namespace game
