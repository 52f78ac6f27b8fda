// Coming home
//
// The hub is built anew at every arrival, in three steps. First it settles what the last level left open.
// Then it frees what only the level needed, and loads what its pages ask for. Finally it builds the HUD and
// sends "mapActivated" and "mapReady"; from then on the home page continues, with its own flow of stars,
// popups and badges. All three steps are repeated when there is something new to show (HomeNews), or when the
// backend has restored progress. After the player signs in, only the last two are repeated.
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
    // True while the player is busy. Of the popups, only a campaign's counts here; keepUp checks the others.
    bool isInUse() const;
    void arriveAgain();

    rt::Container* _mapLayer = nullptr;
    rt::Ref<MainMapHUD> _hud;
    rt::Ref<FeaturesActivator> _features;
    rt::Weak<LoadingGameScreen> _loadingScreen;
    std::string _wordOfAClosedLevel;
    std::string _returnTo;      // after signing in: the page to return to when home's own flow has ended
    bool _isOutOfDate = false;  // the player's saved progress has been replaced
    HomeNews _news;
    bool _hasArrived = false;  // the arrival's flow has ended
    rt::Scope _phase{*this};   // the listeners of the current phase: loading, or ready
};

}  // namespace game
