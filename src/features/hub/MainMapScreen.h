// Coming home
//
// The hub is built anew at every arrival, in three moves. First it settles what the last level left open.
// Then it frees what only the level needed and loads what its pages ask for. Last it builds the HUD and says
// "mapActivated" and "mapReady"; from there on the home page leads, with its own flow of stars, popups and
// badges. The last two moves are repeated after signing in, which may change the profile, when an event has
// begun or something else is due, and when the backend has restored progress.
#pragma once
#include "features/hub/HomeNews.h"
#include "runtime/navigation/Screen.h"

namespace game {

class FeaturesActivator;
class IMainMapScreen;
class LoadingGameScreen;
class MainMapHUD;

class MainMapScreen : public rt::Screen {
public:
    static constexpr rt::Message<> PROBE_NETWORK{"probeNetwork"};  // sent on the bus when it opens offline

    IMainMapScreen* currentScreen() const;  // none while it loads

private:
    void initialize() override;
    void layout(rt::Size) override;
    void ending() override;

    void load();
    void showLoadingScreen();
    void enqueueAssets();
    void onLoadingComplete();
    void onSocialConnect();
    void keepUp();
    bool isInUse() const;  // popups aside
    void arriveAgain();

    rt::Container* _mapLayer = nullptr;
    rt::Ref<MainMapHUD> _hud;
    rt::Ref<FeaturesActivator> _features;
    rt::Weak<LoadingGameScreen> _loadingScreen;
    std::string _wordOfAClosedLevel;
    std::string _returnTo;      // the page to show once home has been visited
    bool _isOutOfDate = false;  // the player's state has been replaced meanwhile
    HomeNews _news;
    bool _hasArrived = false;  // the arrival's flow has ended
    rt::Scope _phase{*this};   // the listeners of the present phase: loading, or ready
};

}  // namespace game
