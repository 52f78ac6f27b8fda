/*
 * Starts the real game and plays it on to a given screen, or ends and starts it again. launch
 * creates the match and lays the test's documents over the packaged ones; toTitle, toHub and
 * toLevel build on one another from there. The ways to end the game differ in what the next start
 * finds: restart goes on with the same storage, kill and reinstall with a copied folder. All of
 * them launch with the current options.
 */
#include "support/Game.h"

#include "app/Match.h"
#include "features/diorama/progression/DioramaPersistence.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "features/quests/DailyBonusManager.h"
#include "runtime/files/Folder.h"
#include "runtime/touch/Input.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/SavedMembers.h"
#include "support/TestServer.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace test {

using game::Singleton;

// The base takes its options first, before the rest is moved into the member.
Game::Game(GameOptions options) : Ground(options.ground), _options(std::move(options)) {
    launch();
}

Game::~Game() {
    expectSavedMembersToBeNamed();
}

void Game::launch() {
    _match = rt::make<game::Match>(_options.launch);
    if (!_options.documents.empty()) layDocumentsOverPackage();
}

// Unlike the overlay at launch, this replaces the whole document: what the test gave for it
// remains, and nothing of the package.
void Game::leaveOutTutorials() {
    if (_options.tutorials) return;
    for (const char* name : {"TutorialConfig", "FTUEConfig"}) {
        const auto own = _options.documents.find(name);
        Singleton::bootstrapConfig().store(name, own == _options.documents.end() ? rt::Value::object()
                                                                                 : own->second);
    }
}

// Runs after the package was read, and before the backend's response arrives.
void Game::layDocumentsOverPackage() {
    // The descriptor is filled once the package has been read; before that there would be nothing
    // to lay the changes over.
    waitUntil([] { return !Singleton::gsDescriptor().empty(); });
    game::BootstrapConfig& config = Singleton::bootstrapConfig();
    for (const auto& [name, changes] : _options.documents) {
        rt::Value document = config.stored(name);
        // Members are replaced whole, not merged: {"a": {"x": 1, "y": 2}, "b": 3} with the change
        // {"a": {"x": 5}} becomes {"a": {"x": 5}, "b": 3}.
        for (const auto& [key, value] : changes.members()) document.set(key, value);
        config.store(name, document);
    }
}

void Game::toTitle() {
    const auto offersPlay = [this] {
        return waitFor("playNotLoginButton", 0) || waitFor("playLoginButton", 0);
    };
    EXPECT_TRUE(waitUntil(offersPlay)) << "the title never offered to play. " << failure();
    leaveOutTutorials();
}

void Game::leaveTitle() {
    // Past the title there is nothing to leave, so pressPlay and toHub can be called again in
    // mid-game.
    if (Singleton::inited()) return;
    toTitle();
    for (const char* running : {"EventsConfig", "RaceEventLiveConfig"})  // else races and streaks interfere
        if (!_options.ground.live && !_options.documents.contains(running))
            Singleton::bootstrapConfig().store(running, rt::Value::object());
    tap(shows("playLoginButton") ? "playLoginButton" : "playNotLoginButton");
    EXPECT_TRUE(waitUntil(Singleton::inited)) << "the title never let go";
}

void Game::waitForScreen() {
    const auto isReady = [this] {
        // The hub counts as the active screen before its HUD is there, so the HUD has to show too.
        const bool hubLoads = screen() == game::ScreenID::MAIN_MAP_SCREEN && !shows("MainMapHUD");
        return !hubLoads && !shows(game::LoadingGameScreen::NAME) && !runtime().input().locked();
    };
    EXPECT_TRUE(waitUntil(isReady)) << "the screen never finished loading";
}

void Game::pressPlay() {
    leaveTitle();
    waitForScreen();
}

void Game::skipHomeTutorial() {
    if (_options.homeTutorial) return;
    game::DioramaTutorialPersistence::getInstance().setUserType("migrated");
    game::DioramaTutorialPersistence::getInstance().setDLCTutorialSeen(true);
    if (!game::DioramaProgressionSettings::get().enabled) Singleton::user().setDioramaTutorialShown(true);
}

void Game::toHub(int unlockedLevel) {
    // The title must be reached before the save is edited below, and the edits made before Play is
    // pressed, so that the game starts with them.
    if (!Singleton::inited()) toTitle();
    skipHomeTutorial();
    Singleton::dailyBonusManager().advanceProgress();             // uses up today's spin of the daily wheel
    Singleton::user().recordPopupShownTime("ConnectToFacebook");  // else an invitation opens on the way
    for (const char* key : {"maxLevel", "currentLevel", "currentMapLevel"})
        Singleton::gs().edit({key}, unlockedLevel);
    // A game that already runs has its main screen reset after the edits; leaveTitle then does
    // nothing.
    if (Singleton::inited()) Singleton::uiManager().resetMainScreen();
    leaveTitle();
    if (game::RootScreen* root = Singleton::uiManager().rootScreen()) root->showMainMapScreen();
    waitForScreen();
}

void Game::toLevel(int id) {
    toHub(id);
    game::LevelDictionary& levels = game::BootstrapConfig::getLevelDictionary();
    // Episodes count from 1. If an episode had 10 levels, level 10 would be in (10 - 1) / 10 + 1 =
    // 1 and level 11 in 2. The files are loaded before the level is looked up.
    levels.loadLevelFilesToLevelDict(levels.getLevelFiles((id - 1) / game::LEVELS_PER_EPISODE + 1));
    const game::LevelDef* level = levels.find(id);
    // Returns from here on failure, so the game is never started with a null level.
    ASSERT_TRUE(level && Singleton::inited()) << "there is no way to level " << id;

    bus().send(game::NotificationType::START_GAME, {*level});
    waitForScreen();
}

void Game::close() {
    runtime().quit();
    _match = nullptr;
}

void Game::restart(double secondsAway) {
    close();
    // The clock moves while no game runs, so the new one sees the whole absence at once.
    runtime().time().advance(secondsAway);
    restartRuntime();
    launch();
}

void Game::kill(const std::function<void()>& afterwards) {
    const TestServer::Snapshot onServer = server().snapshot();
    const TempFolder disk;
    // Copied before `afterwards` plays on, so nothing it saves gets into the copy. The folder must
    // last until the new game has been launched from it.
    std::filesystem::copy(runtime().storage().root(), disk.path(), std::filesystem::copy_options::recursive);
    if (afterwards) {
        afterwards();
        server().restore(onServer);
    }
    // There is no quit here, unlike in close(): a killed program gets no chance to save.
    _match = nullptr;
    restartRuntime(disk.path());
    launch();
}

void Game::reinstall() {
    const TempFolder phone;
    std::filesystem::copy(runtime().storage().root(), phone.path(), std::filesystem::copy_options::recursive);
    // Removes the save from the copy; the other files come along to the new start.
    std::filesystem::remove_all(phone / "store");
    _match = nullptr;
    restartRuntime(phone.path());
    launch();
}

void Game::resize(int width, int height) {
    runtime().resizeWindow({float(width), float(height)});
    runtime().step();
}

void Game::command(std::string_view text) {
    Singleton::gameCommandDispatcher().executeCommandFromString(text);
}

std::string_view Game::screen() const {
    return Singleton::uiManager().activeScreenID();
}

// Needs a match, so it must not be called between close and restart.
const std::string& Game::failure() const {
    return _match->failure();
}

}  // namespace test
