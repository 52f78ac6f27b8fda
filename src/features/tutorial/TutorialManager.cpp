#include "features/tutorial/TutorialManager.h"

#include "data/Log.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/tutorial/StepServices.h"
#include "features/tutorial/TutorialCommandManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "features/tutorial/layers/UINarrationManager.h"
#include "features/tutorial/layers/UIOverlayManager.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;
using Manager = TutorialManager;

constexpr rt::Logger LOG = rt::getLogger("Tutorial");
constexpr double START_DELAY = 0.01;
constexpr int STARS_AS_AMOUNT = 3;

std::string keyOfLevel(int level) {
    return std::string("FTUE_LEVEL_").append(std::to_string(level));
}

bool fitsThePlayersLevel(const TutorialDef& tutorial) {
    const User& user = Singleton::user();
    const std::string& type = tutorial.type;
    if ((type == Manager::MAP || type == Manager::TRIGGER) && tutorial.level > user.unlockedLevelId())
        return false;
    if ((type == Manager::LEVEL || type == Manager::PREGAME) && tutorial.level != user.currentLevelId())
        return false;
    return tutorial.forced || Singleton::buildConfig().TUTORIAL_REPEAT ||
           tutorial.level > user.tutorialLevelCompleted();
}

// A tutorial that belongs to no feature is always available.
bool isWanted(const TutorialDef& tutorial) {
    const FeatureTutorial* own = FeatureTutorials::find(tutorial.id);
    return !own || own->isWanted(tutorial);
}

bool olderDioramaTeachesFirst() {
    return !Singleton::user().dioramaTutorialShown() &&
           !BootstrapConfig::getFeaturesConfig()->dioramaProgression["enabled"].toBool();
}

void closePopupsWithoutPriority() {
    bus().send(CLOSE_POPUPS);
    for (const auto& shown : FLPopUpManager::getAllPopUps())
        if (const auto popup = shown.as<BaseUIBuilderPopup>(); popup && !FLPopUpManager::hasPriority(*popup))
            popup->closePopUp();
}

void clearLayers() {
    UIOverlayManager::instance().reset();
    Singleton::narrationManager().reset();
}

}  // namespace

TutorialManager& Singleton::tutorialManager() {
    return service<TutorialManager>();
}

void TutorialManager::build() {
    EventDispatcher::build();
    if (!Singleton::buildConfig().TUTORIAL_ENABLED) return;
    _services = rt::make<StepServices>();
    listenForInterruptions();
    on(bus(), REQUEST_START_GAME, [this] { forceOnStartLevel(); });
    on(bus(), START_TUTORIAL, [this](const rt::Value& wish) { startByTypeAndLevel(wish); });
    on(bus(), TUTORIAL_SKIP, [this] { skip(); });
    on(bus(), COMPLETE_GAME, [this](const LevelWon& win) {
        payLevelRewards(win.levelId);
        finishWithItsLevel();
    });
    on(bus(), UNLOCK_LEVEL, [] {
        if (Singleton::user().unlockedLevelId() != GameConfig::LAST_FTUE_LEVEL) return;
        Singleton::user().completeFTUE();
        Singleton::sessionFlags().tutorialCompleted = true;
    });
}

void TutorialManager::listenForInterruptions() {
    const auto interrupt = [this] {
        if (started()) deactivate();
    };
    on(bus(), REPLAY_GAME, interrupt);
    on(bus(), FAIL_GAME, interrupt);
    on(bus(), EXIT_GAME, interrupt);
    on(bus(), CANCEL_PREGAME, interrupt);
    on(bus(), SHOW_OLD_MAP_SCREEN, [this] { reset(); });
    on(bus(), OUT_OF_LIFE, [this] {  // the level does not begin
        if (!active()) deactivateIf(LEVEL);
    });
    on(bus(), START_PREGAME_POPUP, [this] {
        deactivateIf(MAP);
        complete(TRIGGER);  // the screen that the tutorial explains is closing
        UIOverlayManager::instance()._allowSettings = false;
    });
    listenForConnections();
}

void TutorialManager::deactivateIf(Text type) {
    if (currentType() == type) deactivate();
}

// ---- the document ----

void TutorialManager::init() {
    TutorialCommandManager::instance();
    UIOverlayManager::instance();
    const Config<rt::Value> document = BootstrapConfig::getMappedConfig(ConfigsNames::TUTORIAL_CONFIG);
    for (const auto& [test, group] : (*document)["ab"].members())
        if (_reportedGroups.emplace(test, group.toString()).second)
            Singleton::trackingManager().abtestGroup(test, group.toString());

    _entries = (*document)["tutorial"];
    _tutorials.clear();
    for (const auto& [key, entry] : _entries.members())
        if (entry.toBool()) read(key, entry);
}

// A tutorial whose start trigger can never come would hold back all popups for good.
void TutorialManager::read(Text key, const rt::Value& entry) {
    try {
        auto tutorial = std::make_shared<const TutorialDef>(rt::readRecord<TutorialDef>(entry));
        if (dispatcherOf(tutorial->start_trigger))
            _tutorials.push_back(std::move(tutorial));
        else if (!tutorial->type.empty())
            LOG.error("%s is left out: its start_trigger has no known origin", std::string(key).c_str());
    } catch (const rt::LoadError& error) {
        LOG.error("%s is left out: %s", std::string(key).c_str(), error.what());
    }
}

rt::Value TutorialManager::getFTUETutorial(int level) const {
    if (const rt::Value& own = _entries[keyOfLevel(level)]; own["numericId"] == level) return own;
    for (const auto& [key, entry] : _entries.members())
        if (entry["numericId"] == level) return entry;
    return {};
}

// ---- choosing ----

TutorialManager::Tutorial TutorialManager::findAvailable(Text type) const {
    if (active() || (type == MAP && olderDioramaTeachesFirst())) return nullptr;
    const auto found = std::ranges::find_if(_tutorials, [this, type](const Tutorial& tutorial) {
        return tutorial->type == type && !_abandoned.contains(tutorial) && fitsThePlayersLevel(*tutorial) &&
               isWanted(*tutorial);
    });
    return found == _tutorials.end() ? nullptr : *found;
}

void TutorialManager::checkAvailableTutorial(Text type, rt::Action continueWithFlow) {
    const Tutorial chosen = findAvailable(type);
    if (!chosen) return continueWithFlow ? continueWithFlow() : void();
    if (type == MAP) closePopupsWithoutPriority();
    start(chosen, std::move(continueWithFlow));
}

void TutorialManager::onMapReady(rt::Action continueWithFlow) {
    User& user = Singleton::user();
    // If the game was closed right after the last win, that level's tutorial rewards may still be unpaid.
    if (const int last = user.unlockedLevelId() - 1; user.getLevelScore(last) > 0) payLevelRewards(last);

    if (!user.getOneTimeSeen(QUEST) && TutorialNeighbours::hasCompleteQuest()) {
        checkAvailableTutorial(QUEST);
        user.setOneTimeSeen(QUEST);
    }
    checkAvailableTutorial(MAP, std::move(continueWithFlow));
}

void TutorialManager::forceOnStartLevel() {
    if (!Singleton::buildConfig().TUTORIAL_ENABLED) return;
    deactivateIf(MAP);
    checkAvailableTutorial(LEVEL);
}

void TutorialManager::startTutorialWithId(Text id) {
    const auto found =
        std::ranges::find_if(_tutorials, [id](const Tutorial& each) { return each->id == id; });
    if (found != _tutorials.end()) start(*found);
}

void TutorialManager::startByTypeAndLevel(const rt::Value& wish) {
    const auto found = std::ranges::find_if(_tutorials, [&](const Tutorial& each) {
        return each->type == wish["type"].text() && each->level == wish["level"].toInt();
    });
    if (found != _tutorials.end()) start(*found);
}

// ---- running ----

void TutorialManager::start(Tutorial tutorial, rt::Action continueWithFlow) {
    reset();
    _tutorial = std::move(tutorial);
    _state = State::Chosen;
    _stepIndex = _tutorial->id == FTUE_COLLECTIONS && TutorialNeighbours::storyIsSwitchedOn() ? 1 : 0;
    after(START_DELAY, [this, turn = _turn, continueWithFlow = std::move(continueWithFlow)] {
        if (continueWithFlow) continueWithFlow();
        if (turn == _turn) awaitStart();
    });
}

rt::EventDispatcher* TutorialManager::dispatcherOf(const TutorialTrigger& trigger) {
    using Origin = TutorialTrigger;
    const std::string& origin = trigger.origin;
    if (origin == Origin::NOTIFICATION || origin == Origin::BOARD || origin == Origin::ANIMATION_MANAGER)
        return &bus();
    if (origin == Origin::COMMAND) return &Singleton::gameCommandDispatcher();
    return origin == Origin::TUTORIAL ? this : nullptr;
}

void TutorialManager::await(const TutorialTrigger& trigger, rt::Action then) {
    if (rt::EventDispatcher* dispatcher = dispatcherOf(trigger))
        _waiting.once(*dispatcher, rt::Message<>{trigger.name}, std::move(then));
}

void TutorialManager::awaitStart() {
    TutorialTrigger trigger = _tutorial->start_trigger;
    if (trigger.isImmediate()) return activate();
    // Levels that are opened from the developers' map begin without "startGame".
    if (Singleton::buildConfig().LEVEL_MAP_DEV_MODE && trigger.name == START_GAME.name)
        trigger.name = SCREEN_INVALIDATED.name;
    await(trigger, [this] { activate(); });
}

void TutorialManager::activate() {
    _state = State::Running;
    const int turn = ++_turn;
    send(TUTORIAL_START);
    if (turn == _turn) runStep();
}

const TutorialStepDef* TutorialManager::tutorialStep() const {
    return _tutorial && _stepIndex < std::ssize(_tutorial->steps) ? &_tutorial->steps[_stepIndex] : nullptr;
}

void TutorialManager::runStep() {
    const Tutorial keptWhole = _tutorial;
    const TutorialStepDef* step = tutorialStep();
    if (!step) return complete();

    const int turn = _turn;
    const std::optional<TutorialTrigger>& next = step->next_trigger;
    if (next) await(*next, [this] { advance(); });
    for (const GameCommand& command : step->commands) TutorialCommandManager::instance().execute(command);

    // If one of the commands has ended the tutorial, those after it may still have shown layers.
    if (!started()) return clearLayers();
    if (turn != _turn) return;
    if (!next) return complete();
    if (next->isImmediate()) advance();
}

void TutorialManager::advance() {
    _waiting.end();
    const int turn = ++_turn;
    send(TUTORIAL_STEP_COMPLETE);
    if (turn != _turn) return;
    if (_stepIndex + 1 == std::ssize(_tutorial->steps)) return complete();
    ++_stepIndex;
    send(TUTORIAL_NEXT_STEP);
    if (turn == _turn) runStep();
}

// ---- ending ----

void TutorialManager::skip() {
    const Tutorial skipped = _tutorial;
    if (!skipped) return;
    Singleton::trackingManager().gameTutorialskip(getTrackingId());
    // Marks the level's lesson as done. The tutorial of a feature (`forced`) must not do this, because the
    // same level may also have a lesson, which the player has not seen yet.
    if (skipped->type == LEVEL || !skipped->forced)
        bus().send(TUTORIAL_LEVEL_COMPLETE, rt::Value::object({{"level", skipped->level}}));
    const FeatureTutorial* own = FeatureTutorials::find(skipped->id);
    if (own && own->noteSkipped) own->noteSkipped();
    complete();
}

// A level that is played automatically may be won while its lesson still waits for a tap.
void TutorialManager::finishWithItsLevel() {
    if (!started() || currentType() != LEVEL) return;
    bus().send(TUTORIAL_LEVEL_COMPLETE, rt::Value::object({{"level", _tutorial->level}}));
    complete(LEVEL);
}

void TutorialManager::complete(Text typeFilter) {
    const Tutorial completed = _tutorial;
    if (!completed || (!typeFilter.empty() && typeFilter != completed->type)) return;
    _waiting.end();
    if (rt::EventDispatcher* dispatcher = dispatcherOf(completed->complete_trigger))
        dispatcher->send(rt::Message<>{completed->complete_trigger.name});
    if (_tutorial == completed) reset();
    bus().send(TUTORIAL_COMPLETE);
}

void TutorialManager::abandon() {
    if (!_tutorial) return clearLayers();
    LOG.warn("%s is given up at its step %d", _tutorial->id.c_str(), _stepIndex);
    _abandoned.insert(_tutorial);
    complete();
}

void TutorialManager::reset() {
    ++_turn;
    _waiting.end();
    _state = State::Idle;
    const Tutorial ended = std::exchange(_tutorial, nullptr);
    _stepIndex = 0;
    clearLayers();
    const FeatureTutorial* own = ended ? FeatureTutorials::find(ended->id) : nullptr;
    if (own && own->release) own->release();
    TutorialCommandManager::instance().resumeWhatWasPaused();
}

// Pays once, and only for the newest level that the player has won.
void TutorialManager::payLevelRewards(int level) const {
    if (!hasTutorial(keyOfLevel(level)) || level < Singleton::user().unlockedLevelId() - 1) return;
    const rt::Value entry = getFTUETutorial(level);
    Rewards rewards = parseGSRewards(entry["rewards"]);
    if (rewards.empty()) return;
    if (entry["useFTWStarsAsAmountForRewards"].toBool())
        for (RewardDef& reward : rewards) reward.amount = STARS_AS_AMOUNT;
    const auto granted = Singleton::rewardGeneralSystem().claim("tutorial/" + keyOfLevel(level), rewards,
                                                                Rewarder::SRC_TUTORIAL);
    if (granted) UnseenPrizes::addToTheWin(*granted);
}

void RewardPopup::continueTutorial() {
    if (Singleton::tutorialManager().started()) bus().send(TAP);
}

}  // namespace game
