// The story player: a puppet theatre on the hub's story page
//
//     intro -> title card -> a line for each tap -+-> the next part has a price: two bars, until it is paid
//                  ^                              +-> the episode is over: its prize
//                  +------------------------------------------------------------+
//
// It is not queued like other popups, and stays on the story page while the reader visits other pages. The
// tap that pays for a part also moves the reader to it and saves, before the bars slide away.
#pragma once
#include "features/story/player/NarrativeInterferenceAnimation.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class NarrativeBottomHUD;
class NarrativeScreen;
class NarrativeSeason;
class NarrativeTopHUD;
class NarrativeVignettes;
class NarrativeVignettesElement;

class NarrativeVignettesTVPopup : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "NarrativeVignettesTVPopup";
    static constexpr double OVERLAY_ANIMATION_DURATION = 0.8;
    static constexpr float OVERLAY_ANIMATION_TRAVEL = 500;
    static constexpr float DVD_HOLDER_CLOSED_Y_POSITION = 820;
    static constexpr float BOTTOM_HUD_OFFSET = 100;

    NarrativeVignettesTVPopup(rt::Ref<NarrativeVignettes> controller, NarrativeScreen& page);

    void init();  // call it after the popup was added to the page
    void enterAnimation();
    void onPurchaseCTA(int cost);
    void onExit() { leave(Leaving::ForTheSeasons); }
    bool isLeaving() const { return _leaving; }
    int totTimer() const { return _secondsRead; }

private:
    enum class Leaving { ForTheSeasons, ForANewerPlayer };

    void bind(rt::Binder&) override;
    void build() override;
    void listen();
    NarrativeSeason& season() const;
    bool isOnShow() const;
    void sound(std::string_view name) const;

    void introSFX();
    void showDisplay(const rt::DisplayObject* shown);
    void initVignette();
    void fadeTVToBlackEpisodeChange();
    void fadeTVToVignetteEpisodeChange(rt::Action then);

    void nextTransition();
    void showCurrentPart();
    void showEpisodeLabel();
    void showDevText();
    void startTapHint();
    void startReadingTimer();
    void endEpisode();
    void onClaimRewardsComplete();

    void showCliffhangerOverlay();
    bool forceNextTransition();  // goes on to the part just bought; false if its episode is not released
    void hideCliffhangerOverlay(rt::Action then);
    float topHUDRestingY() const;
    float bottomHUDRestingY() const;

    void leave(Leaving);
    void exitAnimation();

    rt::Ref<NarrativeVignettes> _controller;
    rt::Weak<NarrativeScreen> _page;
    rt::Ref<NarrativeInterferenceAnimation> _interference;
    NarrativeVignettesElement* _scene = nullptr;
    NarrativeTopHUD* _topHUD = nullptr;
    NarrativeBottomHUD* _bottomHUD = nullptr;
    rt::Image* _background = nullptr;

    bool _waiting = true;  // taps do nothing during the intro, a fade, a prize or a payment
    bool _scrolling = false, _cardIsUp = false, _leaving = false;
    int _secondsRead = 0;
    rt::Scope _motion{*this}, _card{*this}, _hint{*this}, _reading{*this};

    rt::Container *_vignetteScreenPlaceholder = nullptr, *_backgroundPlaceHolder = nullptr;
    rt::Container *_fakeMask = nullptr, *_tvInterference = nullptr;
    rt::Container *_topHUDPlaceholder = nullptr, *_bottomHUDPlaceholder = nullptr;
    rt::DisplayObject *_dvdHolder = nullptr, *_tvBlackOverlay = nullptr, *_transitionOverlay = nullptr;
    rt::DisplayObject *_displayOpen = nullptr, *_displayClose = nullptr, *_displayLoading = nullptr;
    rt::DisplayObject *_displayEpisode = nullptr, *_ctaOverlay = nullptr;
    NarrativeInterferenceAnimation::Strips _strips{};
    rt::TextField *_displayEpisodeText1 = nullptr, *_displayEpisodeText2 = nullptr;
    rt::TextField *_seasonText = nullptr, *_episodeText = nullptr, *_episodeNameText = nullptr;
    rt::TextField *_tapAnywhere = nullptr, *_devText = nullptr;
};

}  // namespace game
