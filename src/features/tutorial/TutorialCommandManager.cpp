#include "features/tutorial/TutorialCommandManager.h"

#include "board/session/GameController.h"
#include "features/tutorial/TutorialManager.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/GrantAudit.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/sound/SoundNotification.h"

namespace game {
namespace {

void dispatchEvent(const GameCommand& command) {
    const std::string_view type = command.param["type"].text();
    if (type == TutorialCommandManager::NOTIFICATION || type == TutorialCommandManager::BOARD)
        bus().sendText(command.param["name"].text(), command.param["data"]);
}

void playSound(const GameCommand& command) {
    bus().send(SoundNotification::MESSAGE,
               {command.param["name"].toString(), command.param["delay"].toDouble()});
}

// Marks the lesson's own level as done, even if the player is at another level now.
void raiseMark(const rt::Value& ended) {
    const TutorialDef* lesson = Singleton::tutorialManager().tutorial();
    const int level = ended["level"].toInt(lesson ? lesson->level : 0);
    if (level > Singleton::user().tutorialLevelCompleted())
        Singleton::user().setTutorialLevelCompleted(level);
}

// Lets the next attempt at the round's level show the lesson again. The lesson stays marked as done if the
// player has won this level, or if this level unlocks the collections.
void takeMarkBack() {
    const RoundRecord round = RoundRecord::current();
    if (round.outcome != RoundRecord::Outcome::Won && round.isNewest &&
        round.place == Singleton::user().tutorialLevelCompleted() &&
        round.place != Singleton::gameConfig().COLLECTIONS_UNLOCK)
        Singleton::user().setTutorialLevelCompleted(round.place - 1);
}

void takeAwardBack() {
    const RoundRecord round = RoundRecord::current();
    if (round.isNewest && Singleton::user().ftueAwardClaimed() == round.place)
        Singleton::user().setFtueAwardClaimed(round.place - 1);
}

void topUpPregameBooster(const rt::Value& wish) {
    User& user = Singleton::user();
    const std::string booster = wish["boosterType"].toString("plus_extra_moves");
    const int held = user.getBooster(User::PREGAME_BOOSTER, booster), missing = wish["amount"].toInt() - held;
    if (missing < 0) return;
    user.adjustBooster(User::PREGAME_BOOSTER, booster, missing);
    GrantAudit{"tutorial", User::PREGAME_BOOSTER, booster, held,
               user.getBooster(User::PREGAME_BOOSTER, booster)}
        .log();
}

}  // namespace

TutorialCommandManager& TutorialCommandManager::instance() {
    return Singleton::service<TutorialCommandManager>();
}

void TutorialCommandManager::build() {
    using namespace NotificationType;
    Object::build();
    GameCommandDispatcher& commands = Singleton::gameCommandDispatcher();
    on(commands, GameCommandEvent{PAUSE_GAME.name}, [this] { setPaused(true); });
    on(commands, GameCommandEvent{RESUME_GAME.name}, [this] { setPaused(false); });
    on(commands, GameCommandEvent{DISPATCH_EVENT.name}, &dispatchEvent);
    on(commands, GameCommandEvent{PLAY_SOUND.name}, &playSound);
    on(commands, GameCommandEvent{DEACTIVATE_TUTORIAL.name}, [] { Singleton::tutorialManager().complete(); });

    on(bus(), TUTORIAL_LEVEL_COMPLETE, &raiseMark);
    on(bus(), MAP_TUTORIAL_LEVEL_COMPLETE,
       [](const rt::Value& done) { Singleton::user().setTutorialLevelCompleted(done["level"].toInt()); });
    on(bus(), EXIT_GAME, &takeMarkBack);
    on(bus(), FAIL_GAME, &takeMarkBack);
    on(bus(), FAIL_GAME, &takeAwardBack);
    on(bus(), TUTORIAL_ADD_PGB, &topUpPregameBooster);
}

void TutorialCommandManager::execute(const GameCommand& command) {
    Singleton::gameCommandDispatcher().executeCommand(command);
}

void TutorialCommandManager::executeCommandFromString(std::string_view command) {
    execute(GameCommand::fromString(command));
}

void TutorialCommandManager::setPaused(bool paused) {
    Singleton::gameController().board().paused = _paused = paused;
}

void TutorialCommandManager::resumeWhatWasPaused() {
    if (_paused) setPaused(false);
}

}  // namespace game
