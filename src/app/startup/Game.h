// How the game starts
//
//     1. the first load: configuration, texts, fonts, and the pictures of the title
//     2. the game-services client reads the saved game and calls back
//     3. the services that need the player are set up; the title screen exists, still empty over the splash
//     4. four loading steps prepare what the whole run needs: sheets, sounds, particles and world 1
//     5. the title screen shows its picture and its buttons
//     6. the player presses play, and Singleton builds the first screen in a container of Game
// The end of each stage starts the next one. A stage that fails stops the start and shows the reason.
#pragma once
#include "app/startup/InitGameServices.h"
#include "runtime/display/Container.h"
#include "services/config/ConfigBundle.h"

#include <future>

namespace game {

class LoadingGameScreen;
class Match;

class Game : public rt::Container {
public:
    explicit Game(Match& application) : _match(application) {}

    void start();
    bool startupComplete() const { return _loadingAssetsComplete && _gsInitComplete; }
    bool loadingGameComplete() const { return _loadingAssetsComplete; }

    static void onOpenFromURL(std::string_view url);

private:
    void runStage(const std::function<void()>&);
    void loadScenesStartingAppCompleted();
    void awaitConfiguration();
    void startClient(InitGameServices::Client);
    void gsCallback(bool started);
    void showLoadingScreen();
    void finishLoad();
    void loadSceneComplete();
    void onProgress(double fractionOfStep);
    void completeActions();
    void onStartUp();

    Match& _match;
    rt::Weak<LoadingGameScreen> _loadingGameScreen;
    rt::Scope _loading{*this};
    std::future<ConfigBundle> _configuration;
    int _loadStep = 0;
    std::size_t _milestonesReported = 0;
    bool _gsInitComplete = false;
    bool _loadingAssetsComplete = false;
};

}  // namespace game
