// The application
//
// `main` creates a Match. It keeps the stage at the size that the layouts expect, shows the splash and starts
// Game. For the rest of the run it handles what comes from outside: going to the background and back, the
// back key, the network, uncaught errors. When it ends it destroys the whole game, screens first and services
// last, so that a test can start another.
#pragma once
#include "app/LaunchOptions.h"
#include "app/LocalServer.h"
#include "runtime/core/Object.h"

namespace game {

class Game;
class NetStatusMonitor;
class SplashScreen;

class Match : public rt::Object {
public:
    explicit Match(LaunchOptions options = {}) : _options(std::move(options)) {}

    const LaunchOptions& options() const { return _options; }
    void startLoadingEffects();
    void removeSplashScreen();
    void fixANR();

    // Logs why the game cannot start, and shows the reason on screen.
    void failToStart(std::string_view reason);
    const std::string& failure() const { return _failure; }

private:
    void build() override;
    void ending() override;

    void readDescriptor();
    void findServer(const std::string& address);
    void startOwnServer();
    void watchOwnServer(double secondsBetweenLooks);
    void fitStageToWindow();
    void init();
    void initNetStatusMonitor();
    void handleBackKeyPress();
    void onAppActivate();
    void onAppDeactivate();
    void endSession();
    void uncaughtErrorHandler(const std::string& error);

    LaunchOptions _options;
    std::optional<LocalServer> _localServer;
    std::string _failure;
    rt::Handle _fixANRTimeout;
    rt::Weak<SplashScreen> _splash;
    rt::Weak<Game> _app;
    rt::Ref<NetStatusMonitor> _netStatusMonitor;
};

}  // namespace game
