#pragma once
#include "app/LaunchOptions.h"
#include "services/Singleton.h"
#include "support/Ground.h"

#include <map>

namespace game {
class Match;
}

namespace test {

struct GameOptions {
    GroundOptions ground;
    game::LaunchOptions launch{.language = "en-US"};
    std::map<std::string, rt::Value> documents;  // members laid over those of a packaged document
    bool tutorials = false;                      // false: no tutorials or cards, except those in `documents`
    bool homeTutorial = false;                   // false: `toHub` skips it
};

// The real game, off screen on a virtual clock. It begins at its splash:
//
//     test::Game game;
//     game.toHub();
//     game.tap("nextLevelButton");
class Game : public Ground {
public:
    explicit Game(GameOptions = {});
    ~Game();

    // Each of these plays on until the player can act on that screen. If that never happens, the test fails.
    void toTitle();
    void pressPlay();  // waits for the first screen, which for a new player is level 1
    void toHub(int unlockedLevel = 2);
    void toLevel(int id);  // straight onto the board, without a popup and even without a heart

    void skipHomeTutorial();
    void close();                          // closes the window; only a restart may follow
    void restart(double secondsAway = 0);  // closes the window, and later starts the program again
    // Kills the program, and starts it again with the files that are on the disk now. `afterwards` first
    // plays on, as if there were no kill. The saved files and the server are then put back to what they were
    // before `afterwards`, but the clock keeps its time.
    void kill(const std::function<void()>& afterwards = {});
    void reinstall();  // removes the save; only the phone's data stay
    void resize(int width, int height);
    void command(std::string_view text);  // as if typed into the console

    game::LaunchOptions& launchOptions() { return _options.launch; }  // for the next restart
    std::string_view screen() const;                                  // a ScreenID; empty on the title
    const std::string& failure() const;                               // why the start stopped, if it did

private:
    void launch();
    void layDocumentsOverPackage();
    void leaveOutTutorials();
    void leaveTitle();
    void waitForScreen();

    GameOptions _options;
    rt::Ref<game::Match> _match;
};

}  // namespace test
