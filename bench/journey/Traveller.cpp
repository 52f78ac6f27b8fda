#include "Traveller.h"

#include "Landmarks.h"
#include "Turns.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/touch/Input.h"
#include "server/Service.h"
#include "services/ScreenID.h"
#include "services/device/phone/Phone.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/TestServer.h"
#include "ui/ContainerButton.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <gtest/gtest.h>

namespace journey {
namespace {

using namespace game;

constexpr double GLANCE_SECONDS = 0.25, PATIENCE_SECONDS = 120;
constexpr double A_LOOK_ROUND_SECONDS = 4;         // leaving home at once would miss what comes up there
constexpr double QUIET_EVENING_SECONDS = 8;        // with nothing left to do
constexpr double SHARE_OF_KILLS_IN_A_LEVEL = 0.1;  // a tap in a level is followed by a kill less often
constexpr rt::Milliseconds DAY = 86'400'000, LONGEST_DAY = 14 * 3'600'000;

// Popups that do not count as unasked, because a tap in the previous popup or a tutorial has led to them.
struct Consequence {
    std::string_view popup, after = {};
};
constexpr Consequence CONSEQUENCES[] = {{"ConnectingPopup"},
                                        {"DizzyOffPlayLevelPopup"},
                                        {"EocPlayLevelPopup"},
                                        {"EventCalendarPopup"},
                                        {"EventMysteryBoxPopup"},
                                        {"EventWinStreakUpgradePopup"},
                                        {"GenericImagePopup"},
                                        {"HeistAreYouSureLosePopup"},
                                        {"HeistEndLosePopup"},
                                        {"HeistPlayPopup"},
                                        {"MiniMapDisplayPopup"},
                                        {"MiniMapEventPlayLevelPopup"},
                                        {"MinimapPointsPopup"},
                                        {"NarrativeQuestMainPopup", "NarrativeSeasonalFTUEPopup"},
                                        {"NarrativeSeasonalFTUEPopup"},
                                        {"RaceEventFinishedPopup", "race_event_main_popoup"},
                                        {"RaceEventPodiumPopup"},
                                        {"RaceEventStartRacePopup", "RewardsPopup"},
                                        {"RewardPopup"},
                                        {"RewardScreenOverlay"},
                                        {"RewardsPopup"},
                                        {"StickerPackClaimV2Popup"},
                                        {"TapAnywhereRewardPopup"},
                                        {"TutorialStep"},
                                        {"race_event_main_popoup", "race_event_intro_popup"}};

bool isAConsequence(std::string_view popup, std::string_view after) {
    return std::ranges::any_of(CONSEQUENCES, [&](const Consequence& known) {
        return known.popup == popup && (known.after.empty() || known.after == after);
    });
}

std::multimap<Urge, Habit::Act>& habits() {
    static std::multimap<Urge, Habit::Act> all;
    return all;
}

std::map<std::string, Habit::Act, std::less<>>& popupHabits() {
    static std::map<std::string, Habit::Act, std::less<>> all;
    return all;
}

BaseUIBuilderPopup* topmostPopup() {
    return Singleton::inited() ? FLPopUpManager::getCurrentPopUp() : nullptr;
}

bool follow(Urge urge, Traveller& player) {
    const auto [first, last] = habits().equal_range(urge);
    return std::any_of(first, last, [&](const auto& habit) { return habit.second(player); });
}

}  // namespace

Habit::Habit(Urge urge, Act act) {
    habits().emplace(urge, act);
}

Habit::Habit(std::string popupName, Act act) {
    popupHabits().emplace(std::move(popupName), act);
}

Traveller::Traveller(test::GroundOptions ground, std::string picturesFolder, Hardships hardships,
                     Nature ofHis)
    : Player({.ground = ground,
              .launch = {},  // in the machine's language
              // Unless the game is `live`, test::Game removes the packaged events, such as the win streak. An
              // entry for EventsConfig prevents that, even an empty one.
              .documents = {{"EventsConfig", rt::Value::object()}},
              .tutorials = true}),
      lostSave(ground.seed), nature(ofHis), _hardships(hardships), _whim(ground.seed), _fate(ground.seed),
      _badServer(server(), ground.seed), _picturesFolder(std::move(picturesFolder)), _morning(rt::now()),
      _prizes([this](rt::LogLevel, std::string_view logger, std::string_view line) {
          if (logger == "audit.earn")
              if (const auto grant = Grant::readFrom(line)) notePrize(*grant);
      }) {
    game::PhoneScript::current().calls.reset();  // this list is not used here, and would grow for a month
    const server::Calendar::Settings calendar{.allEvents = nature.isSentEverywhere};
    if (calendar.allEvents) server().content("calendarSettings", R"({"allEvents": true})");
    if (ground.live && !hardships.trouble)
        _account.emplace(server(), runtime().options().packageFolder, calendar);
}

// ---- the day ----

const Day& Traveller::liveADay() {
    today = {};
    _wasAtHome = false;
    rt::Milliseconds begun = rt::now();
    if (_account) _account->beginADay();
    if (_hardships.trouble) _badServer.beginADay();
    for (double idle = 0;; idle += GLANCE_SECONDS) {
        wait(GLANCE_SECONDS);
        observe();
        if (followAHabit()) {
            idle = 0;
            const double share = isAtHome() || topmostPopup() ? 1 : SHARE_OF_KILLS_IN_A_LEVEL;
            if (_fate.chance(_hardships.killsPerTap * share)) killTheGame();
            if (_hardships.absencesPerTap > 0 && _fate.chance(_hardships.absencesPerTap * share))
                begun += rt::Milliseconds(stayAway() * 1000);
            lostSave.live(*this);
        }

        if (const std::string complaint = worstComplaint(); !complaint.empty())
            giveUp("the log says: " + complaint);
        if (testing::UnitTest::GetInstance()->ad_hoc_test_result().Failed()) giveUp("a tap went wrong");
        if (idle > QUIET_EVENING_SECONDS && !wantsToPlay() && isAtHome() && !topmostPopup() &&
            !runtime().input().locked())
            break;
        if (idle > PATIENCE_SECONDS) giveUp("there is no way on");
        if (rt::now() - begun > LONGEST_DAY) giveUp("the player goes round in circles");
    }
    photograph("home_at_level_" + std::to_string(_level));
    if (_account) today.differences = _account->differences();
    today.isServerAway = _badServer.isAway();
    today.misdeeds = _badServer.misdeeds();
    if (_hardships.trouble) sendHimALetter();
    return today;
}

void Traveller::sleep(int nights) {
    _morning += nights * DAY;
    while (_morning <= rt::now()) _morning += DAY;
    runtime().enterBackground();
    runtime().step(double(_morning - rt::now()) / 1000);
    server().forgetRequests();
    if (_account) _account->keepUp();  // contests may have ended overnight
    nature.leavesItOpen ? runtime().enterForeground() : restart();
    runtime().random() =
        rt::Random(rt::Random(_whim).next() + std::uint64_t(_morning));  // a new seed for each day
}

bool Traveller::isBeyondTheLastLevel() {
    return Singleton::inited() && Singleton::user().isUserAtEOC();
}

bool Traveller::followAHabit() {
    if (follow(Urge::Now, *this)) return true;
    if (const BaseUIBuilderPopup* popup = topmostPopup()) {
        if (popup->state() != BaseUIBuilderPopup::State::Open) return false;
        const auto habit = popupHabits().find(popup->getPopupName().text());
        return habit != popupHabits().end() ? habit->second(*this) : pressLargestButton();
    }
    return (isAtHome() && follow(Urge::Visit, *this)) || follow(Urge::Play, *this);
}

void Traveller::observe() {
    if (!Singleton::inited()) return;
    const int coinsBefore = std::exchange(_coins, coins());
    if (_hardships.killsPerTap + _hardships.absencesPerTap > 0) _ledger.look();
    if (_account) keepTheAccount();
    if (coinsBefore >= 0 && _coins != coinsBefore) {
        today.coinsEarned += std::max(0, _coins - coinsBefore);
        today.coinsAt[topmostPopup() ? topmostPopup()->getPopupName().text() : std::string(screen())] +=
            _coins - coinsBefore;
        _ledger.noteIncome(std::max(0, _coins - coinsBefore));
        if (_ledger.lettersOwed() < 0) giveUp("a letter was paid twice");
    }
    const int level = Singleton::user().unlockedLevelId() + isBeyondTheLastLevel();
    today.wins += coinsBefore >= 0 ? level - _level : 0;
    _level = level;

    if (std::exchange(_wasAtHome, isAtHome()) != isAtHome()) {
        _hasAsked = false;
        _unaskedHere.clear();
        for (double waited = 0; isAtHome() && !topmostPopup() && waited < A_LOOK_ROUND_SECONDS;
             waited += GLANCE_SECONDS)
            wait(GLANCE_SECONDS);
    }
    lookForLandmarks();
    BaseUIBuilderPopup* popup = topmostPopup();
    if (!popup || popup == _lastPopup.get()) return;
    _lastPopup = popup;
    const std::string name = popup->getPopupName().text();
    notice(name);
    today.wins += isBeyondTheLastLevel() && name == "EocLevelCompletedPopup";
    const std::string before = std::exchange(_lastPopupName, name);
    if (isAtHome() && !_hasAsked && !isAConsequence(name, before)) {
        // A popup that comes back after its prize has been shown is not counted again.
        if (_unaskedHere.insert(name).second)
            today.unaskedPopups.push_back((_unaskedHere.size() > 1 ? "and " : "") + name);
        today.mostUnaskedAtOneArrival = std::max(today.mostUnaskedAtOneArrival, int(_unaskedHere.size()));
    }
    wait(1);  // the time to read it
    photograph(name);
    for (const rt::Value ended = endedContests(); const auto& [id, told] : ended.members())
        today.contests.set(id, told);
}

void Traveller::keepTheAccount() {
    _account->look(board(), Singleton::user().unlockedLevelId(), isBeyondTheLastLevel());
    if (_lastPopup && _lastPopupName == "MinimapTerritoryPopup" && shows("pointsText"))
        _account->seeHeldStalls(rt::Value(textOf("pointsText")).toInt());
}

void Traveller::lookForLandmarks() {
    if (const TutorialDef* tutorial = Singleton::tutorialManager().tutorial()) notice(tutorial->id);
    test::walk(stage(), [this](rt::DisplayObject& object, int) { notice(object.name()); });
}

void Traveller::notePrize(const Grant& grant) {
    const int amount = grant.after - grant.before;  // less than granted where there is no room for more
    if (grant.type == "booster" || grant.type == "pregame_booster")
        today.boostersFrom[grant.source] += amount;
    else if (grant.type == "collection_sticker")
        today.stickersWon += amount;
    else if (grant.name == "coins")
        today.coinsFrom[grant.source] += amount;
    else if (grant.name == "uranium")
        today.gemsFrom[grant.source] += amount;
}

void Traveller::notice(std::string_view sign) {
    if (sign.starts_with('_')) sign.remove_prefix(1);
    for (const Landmark& landmark : LANDMARKS)
        if (landmark.sign == sign && _met.insert(landmark.feature).second)
            today.met.emplace_back(landmark.feature);
}

std::vector<std::string> Traveller::missed() const {
    std::vector<std::string> features;
    for (const Landmark& landmark : LANDMARKS)
        if (!_met.contains(landmark.feature)) features.emplace_back(landmark.feature);
    return features;
}

void Traveller::photograph(std::string_view what) {
    if (_picturesFolder.empty() || !_photographed.emplace(what).second) return;
    savePicture(_picturesFolder + "/" + std::to_string(1000 + _photographed.size()).substr(1) + "_" +
                std::string(what) + ".png");
}

void Traveller::giveUp(const std::string& why) {
    photograph("stuck");
    const BaseUIBuilderPopup* popup = topmostPopup();
    throw std::runtime_error("at level " + std::to_string(_level) +
                             (popup ? std::string(", in ") + popup->getPopupName().text() : "") + ", " + why);
}

// ---- hardships ----

// Kills the game within the next two seconds, half of the time just after the player's state has changed.
void Traveller::killTheGame(double secondsAway) {
    if (!Singleton::inited()) return;
    const rt::Value before = Singleton::gs().state();
    const double patience = _fate.between(0, 2);
    _fate.chance(0.5) ? wait(patience)
                      : void(waitUntil([&before] { return Singleton::gs().state() != before; }, patience));
    for (int frames = _fate.below(4); frames > 0; --frames) runtime().step();
    _ledger.look();
    runtime().step();
    _ledger.look();
    if (_account) keepTheAccount();
    const rt::Milliseconds end = rt::now();
    kill([&] {
        if (_ledger.wasPaidJustNow()) {
            wait(2);
            _ledger.lookOnceMore();
        }
        runtime().time().advance(secondsAway);
    });
    if (_account) _account->afterAKill(end);
    toTitle();
    ++today.kills;
    // After a long absence the player may own more: the start has paid for events that ended meanwhile.
    if (secondsAway > 0) return;
    if (const std::string fault = _ledger.afterAKill(); !fault.empty()) giveUp(fault);
}

// Closes the game for a time between one hour and ten days. Returns the seconds.
double Traveller::stayAway() {
    constexpr double HOUR = 3600, MOST_HOURS = 240;
    const double seconds = HOUR * std::pow(MOST_HOURS, _fate.uniform());
    ++today.absences;
    if (Singleton::inited() && _fate.chance(0.5)) {
        killTheGame(seconds);
    } else {
        wait(_fate.between(0, 2));
        if (_account && Singleton::inited()) keepTheAccount();
        restart(seconds);
        toTitle();
    }
    if (_account) _account->keepUp();
    return seconds;
}

void Traveller::sendHimALetter() {
    const std::string player = server::Call::aliasOf(Singleton::gs().clientId());
    try {
        server().command("gift " + player + " coins " + std::to_string(Ledger::COINS_IN_A_LETTER));
        _ledger.promiseALetter();
    } catch (const std::invalid_argument&) {  // the server does not know this player yet
    }
}

void Traveller::makePeace() {
    if (std::exchange(_hardships.trouble, false)) _badServer.behave();
}

// The game may complain of a BadServer, but the server does not excuse the game's own faults.
std::string Traveller::worstComplaint() const {
    constexpr std::string_view OWN_FAULTS[] = {"Uncaught error", "No loaded scene"};
    // Random taps may end a lesson, which then comes another time, and may interrupt a login.
    constexpr std::string_view HARMLESS[] = {"on the screen to point at", "is given up at its step",
                                             "onLoginFailed"};
    const auto isIn = [](const std::string& complaint) {
        return [&complaint](std::string_view part) { return complaint.find(part) != complaint.npos; };
    };
    for (const std::string& complaint : complaints())
        if (_hardships.restlessMinutes > 0 && std::ranges::any_of(HARMLESS, isIn(complaint)))
            continue;
        else if (!_badServer.hasEverMisbehaved() || std::ranges::any_of(OWN_FAULTS, isIn(complaint)))
            return complaint;
    return {};
}

// ---- taps and waiting ----

bool Traveller::chance(double share) {
    constexpr std::uint64_t STEPS = 1000;
    return double(_whim.next() % STEPS) < share * STEPS;
}

bool Traveller::isAtHome() const {
    return Singleton::inited() && screen() == ScreenID::MAIN_MAP_SCREEN;
}

void Traveller::tap(rt::Point place) {
    if (diary) diary->noteTap(place);
    Player::tap(place);
}

void Traveller::tap(std::string_view name) {
    rt::DisplayObject* object = find(name);
    const auto place = object ? reachablePointOf(*object) : std::nullopt;
    if (diary && place) diary->noteTap(*place);
    Player::tap(name);
}

void Traveller::press(rt::Key key) {
    if (diary && key == rt::Key::Back) diary->noteBackKey();
    Player::press(key);
}

void Traveller::wait(double seconds) {
    if (!diary) return Player::wait(seconds);
    for (; seconds > 0; seconds -= GLANCE_SECONDS) {
        Player::wait(std::min(seconds, GLANCE_SECONDS));
        diary->look();
    }
}

bool Traveller::pressIfReachable(std::string_view button) {
    if (!waitFor(button, 0)) return false;
    const auto isReady = [&] {  // a button that costs something works only once it has been seen
        const auto* found = dynamic_cast<game::ContainerButton*>(find(button));
        return !found || found->isReady();
    };
    if (!isReady()) {
        waitUntil(isReady, 5);
        if (!waitFor(button, 0)) return false;
    }
    tap(button);
    return true;
}

bool Traveller::visit(std::string_view button) {
    const bool pressed = pressIfReachable(button);
    _hasAsked |= pressed;
    return pressed;
}

bool Traveller::visitOnceADay(std::string_view button) {
    return !today.visited.contains(button) && visit(button) && today.visited.emplace(button).second;
}

bool Traveller::pressLargestButton() {
    std::optional<rt::Point> place;
    float largest = 0;
    test::walk(*topmostPopup(), [&](rt::DisplayObject& object, int) {
        const rt::Rect box = object.showsHandCursor() ? object.globalBounds() : rt::Rect();
        if (box.width * box.height <= largest) return;
        if (const auto reachable = reachablePointOf(object)) {
            place = reachable;
            largest = box.width * box.height;
        }
    });
    // A popup without buttons may only need a tap anywhere; whether that helped is not known yet.
    tap(place.value_or(rt::Rect::of(stage().size()).center()));
    return place.has_value();
}

bool Traveller::dismiss() {
    std::optional<rt::Point> place;
    test::walk(*topmostPopup(), [&](rt::DisplayObject& object, int) {
        if (object.showsHandCursor() && object.name().find("lose") != std::string::npos && !place)
            place = reachablePointOf(object);
    });
    place ? tap(*place) : press(rt::Key::Back);
    return place.has_value();
}

void Traveller::waitInTheBackground(double seconds) {
    runtime().enterBackground();
    runtime().step(seconds);
    runtime().enterForeground();
}

}  // namespace journey
