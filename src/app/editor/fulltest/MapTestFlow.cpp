#include "app/editor/fulltest/MapTestFlow.h"

#include "app/editor/fulltest/LevelTest.h"
#include "board/boosters/TapBoosters.h"
#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/events/maps/trail/MiniMapDisplayPopup.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/BoostsElement.h"
#include "features/level/boosters/PreLevelBoosters.h"
#include "features/level/popups/classic/BasePlayLevelPopup.h"
#include "features/level/popups/classic/LevelCompletedBasePopup.h"
#include "features/level/popups/classic/LevelFailedBasePopup.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/lives/OutOfLivesPopUp.h"
#include "features/loading/LoadOverlay.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/store/PurchaseItemPopUp.h"
#include "features/store/popups/StorePopUp.h"
#include "features/store/rows/CoinListRows.h"
#include "features/store/rows/StoreRowElement.h"
#include "runtime/Runtime.h"
#include "services/BuildConfig.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/ContainerButton.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr int NO_NODE_LEFT = 1000000;  // written to the results when an event's map has no more levels
constexpr int MOST_TRIES = 3;
enum ScriptStep { LOSE = 5, USE_BOOSTER = 6, WIN = 11, RECORD = 12 };

Board& board() {
    return Singleton::gameController().board();
}

BaseUIBuilderPopup* shown(std::string_view popupName) {
    for (const rt::Ref<rt::DisplayObject>& object : FLPopUpManager::getAllPopUps()) {
        auto* popup = dynamic_cast<BaseUIBuilderPopup*>(object.get());
        if (popup && popup->state() == BaseUIBuilderPopup::State::Open &&
            popupName == popup->getPopupName().text())
            return popup;
    }
    return nullptr;
}

// Some popups close only by their own button, and would block the queue for ever.
void dismissPopups() {
    const auto popups = FLPopUpManager::getAllPopUps();
    FLPopUpManager::closeAllPopUps();
    for (const rt::Ref<rt::DisplayObject>& object : popups) {
        const auto popup = object.as<BaseUIBuilderPopup>();
        if (popup && popup->state() == BaseUIBuilderPopup::State::Open) popup->onExit();
    }
}

// Returns false if there is no such button.
bool press(const rt::Container* holder, std::string_view buttonName) {
    if (!holder) return false;
    rt::DisplayObject* bound = holder->find(std::string("_").append(buttonName));
    const rt::Ref<rt::DisplayObject> button(bound ? bound : holder->find(buttonName));
    if (button) button->bubble(rt::TRIGGERED);
    return bool(button);
}

// Each of the level's popups has an older and a newer form.
bool pressPlay() {
    BasePlayLevelPopup* older = BasePlayLevelPopup::testInstance.get();
    if (!older || !older->stage()) return press(shown("PregameRevampPopup"), "button_next");
    older->onLeftBtnClick();
    return true;
}

bool pressGiveUp() {
    if (BaseUIBuilderPopup* offer = shown("LastResortPopup")) {
        offer->onExit();
        return true;
    }
    return press(shown("AreYouSureRevampPopup"), "giveUpButton") ||
           press(shown("OOMRevampPopup"), "giveUpButton") || press(shown("OutOfMovesPopup"), "giveup_button");
}

bool pressReplay() {
    return press(shown("RetryRevampPopup"), "replayButton") ||
           press(LevelFailedBasePopup::testInstance.get(), "containerButtonReplay");
}

bool pressBuy() {
    return press(PurchaseItemPopUp::testInstance(), "Buy_button");
}

const rt::Container* lastStoreRowIn(const rt::Container& holder) {
    if (dynamic_cast<const StoreRowElement*>(&holder)) return &holder;
    for (int index = holder.numChildren() - 1; index >= 0; --index) {
        const auto* part = dynamic_cast<const rt::Container*>(&holder.childAt(index));
        if (const rt::Container* row = part && part->visible() ? lastStoreRowIn(*part) : nullptr) return row;
    }
    return nullptr;
}

void buyCoins() {
    const BaseUIBuilderPopup* newer = shown("RevampStorePopup");
    newer ? press(lastStoreRowIn(*newer), "purchaseButton")
          : press(StorePopUp::testBuyInstance(), "containerButton");
}

void acceptPayment() {
    const Question* sheet = Phone::instance().question();
    if (sheet && sheet->kind == "payment") Phone::instance().answer({sheet->choices.front()});
}

void selectPreLevelBooster() {
    const BasePlayLevelPopup* older = BasePlayLevelPopup::testInstance.get();
    if (older && older->testBoosterInstance())
        return older->testBoosterInstance()->testRandomBoosterSelection();
    const BaseUIBuilderPopup* newer = shown("PregameRevampPopup");
    const auto* slot =
        newer ? newer->find<rt::Container>(rt::runtime().random().chance(0.5) ? "_firstPGB" : "_secondPGB")
              : nullptr;
    press(slot, "pregameButton");
}

}  // namespace

// Switches tutorials off: they would wait for moves that the script does not make.
void MapTestFlow::build() {
    _tutorialsWereOn = std::exchange(Singleton::buildConfig().TUTORIAL_ENABLED, false);
    on(Phone::instance(), Phone::QUESTION_CHANGED, [this] { after(1, &acceptPayment); });
    visitStore(isEventLevel() ? &MapTestFlow::minimapStep : &MapTestFlow::mapStep);
}

void MapTestFlow::stop() {
    Singleton::buildConfig().TUTORIAL_ENABLED = _tutorialsWereOn;
    endScopes();
}

void MapTestFlow::later(double seconds, Step step) {
    after(seconds, [this, step] { (this->*step)(); });
}

bool MapTestFlow::isEventLevel() const {
    return _test.curTestLevel >= LevelTest::EVENT_LEVEL;
}

// ---- between levels ----

void MapTestFlow::visitStore(Step next) {
    after(7, &dismissPopups);
    after(9, [] { bus().send(STORE_POPUP_OPEN); });
    after(11, &buyCoins);
    after(14, &dismissPopups);
    later(16, next);
}

void MapTestFlow::mapStep() {
    if (GameMainScreen::instance()) bus().send(EXIT_GAME);
    LoadOverlay::instance().loadActive(EpisodeDef::episodeOf(_test.curTestLevel));
    visitStore(&MapTestFlow::openLevel);
}

void MapTestFlow::openLevel() {
    LevelDictionary& levels = BootstrapConfig::getLevelDictionary();
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles(EpisodeDef::episodeOf(_test.curTestLevel)));
    if (!levels.find(_test.curTestLevel)) return _test.endTest();
    Singleton::user().setUnlockedLevelId(_test.curTestLevel);
    UserUtil::standBefore(_test.curTestLevel);
    bus().send(REQUEST_START_GAME);
    later(2, &MapTestFlow::preLevelStep);
}

// The event's map opens only on request, so the script opens it, as a tap on the event's badge would.
void MapTestFlow::minimapStep() {
    if (press(shown("EventIntroPopup"), "playBtn")) return later(6, &MapTestFlow::eventLevelStep);
    // Another popup, such as the streak's news, may be in the way.
    if (FLPopUpManager::getCurrentPopUp() && ++_refusals <= 2 * MOST_TRIES) {
        dismissPopups();
        return later(3, &MapTestFlow::minimapStep);
    }
    if (const EventDef* trail =
            Singleton::eventManager().getActiveEvent(EventTypes::EVENT_TYPE_LIMITED_TIME_MINIMAP))
        Singleton::popupFlowManager().eventPlayPopup(*trail);
    later(5, &MapTestFlow::eventLevelStep);
}

void MapTestFlow::eventLevelStep() {
    const rt::Ref<MiniMapDisplayPopup> map = MiniMapDisplayPopup::testInstance.lock();
    if (map && map->testOpenLevel()) return later(2, &MapTestFlow::preLevelStep);
    if (!map && ++_refusals <= 2 * MOST_TRIES) return minimapStep();
    if (map) {
        _test.curTestLevel = NO_NODE_LEFT;
        _test.updateOutput();
    }
    _test.endTest();
}

void MapTestFlow::preLevelStep() {
    after(2, &selectPreLevelBooster);
    later(4, &MapTestFlow::checkPreLevelPurchase);
}

void MapTestFlow::checkPreLevelPurchase() {
    pressBuy() ? later(2, &MapTestFlow::startLevel) : startLevel();
}

void MapTestFlow::startLevel() {
    _step = 0;
    if (!pressPlay()) bus().send(START_GAME);
    after(10, [] { bus().send(FTUE_POPUP_BUTTON_TRIGGERED); });
    after(11, &dismissPopups);
    waitForMove();
}

void MapTestFlow::levelEndStep() {
    if (!press(shown("PostGameRevampPopup"), "buttonMap")) {
        const rt::Ref<LevelCompletedBasePopup> older = LevelCompletedBasePopup::testInstance.lock();
        older ? older->closePopUp() : bus().send(EXIT_GAME);
    }
    _test.advance();
    if (!_test.fullTesting) return;
    isEventLevel() ? later(10, &MapTestFlow::eventLevelStep) : later(7, &MapTestFlow::mapStep);
}

// ---- in a level ----

// Waits for the end of a move, but at most a minute: after a win or a loss there are no more moves.
void MapTestFlow::waitForMove() {
    constexpr double LONGEST_WAIT = 60;
    _waiting.end();
    _waiting.after(5, [this] {
        if (board().hasLevel() && board().matchManager().playing()) dismissPopups();
    });
    _waiting.once(bus(), GameLoopEvent::FINALIZE_MOVE, [this] { onMoveFinished(); });
    _waiting.after(LONGEST_WAIT, [this] { onMoveFinished(); });
}

void MapTestFlow::waitForMoveAtMost5Seconds() {
    waitForMove();
    _waiting.after(5, [this] { onMoveFinished(); });
}

void MapTestFlow::onMoveFinished() {
    _waiting.end();
    _refusals = 0;
    later(1, &MapTestFlow::scriptStep);
}

void MapTestFlow::scriptStep() {
    if (!GameMainScreen::instance() || board().matchManager().complete()) _step = RECORD;
    switch (_step++) {
    case LOSE: return later(2, &MapTestFlow::loseAndRestart);
    case USE_BOOSTER: return useBooster();
    case WIN: board().matchManager().forceFanfare(); return waitForMove();
    case RECORD: _test.updateOutput(); return later(5, &MapTestFlow::levelEndStep);
    default: return makeMove();
    }
}

void MapTestFlow::makeMove() {
    const std::optional<Move> move =
        board().started() ? board().boardMoveMaker().getAIMove(rt::runtime().random()) : std::nullopt;
    if (move && board().swipe(*move)) return waitForMove();
    if (move && ++_refusals < MOST_TRIES) return later(1, &MapTestFlow::makeMove);
    if (!move) _step = _step <= LOSE ? LOSE : WIN;
    waitForMoveAtMost5Seconds();
}

void MapTestFlow::useBooster() {
    if (!BoostsElement::testInstance) return later(1, &MapTestFlow::scriptStep);
    after(2, [] {
        BoostsElement::testInstance.with([](BoostsElement& bar) { bar.testRandomBoosterSelection(); });
    });
    after(4, &pressBuy);
    after(6, [] {
        if (TapBooster* booster = BoosterManager::instance().testInstance())
            booster->testActivateBooster(rt::runtime().random().uniform());
    });
    later(7, &MapTestFlow::waitForMoveAtMost5Seconds);
}

void MapTestFlow::loseAndRestart() {
    board().matchManager().forceLose();
    later(5, &MapTestFlow::giveUp);
}

// A press may open another question, so this goes on until none is left.
void MapTestFlow::giveUp() {
    if (pressGiveUp()) return later(5, &MapTestFlow::giveUp);
    replay();
}

void MapTestFlow::replay() {
    pressReplay();
    later(2, &MapTestFlow::restart);
}

void MapTestFlow::restart() {
    if (++_refusals <= MOST_TRIES && press(OutOfLivesPopUp::testInstance(), "Buy_button"))
        return later(7, &MapTestFlow::restart);
    if (pressPlay()) return waitForMove();
    _test.updateOutput();
    dismissPopups();
    if (_test.currentAttempts() >= LevelTest::MAX_ATTEMPTS) return levelEndStep();
    bus().send(EXIT_GAME);
    isEventLevel() ? later(10, &MapTestFlow::minimapStep) : later(7, &MapTestFlow::mapStep);
}

}  // namespace game
