#pragma once
#include "features/lives/LivesPopups.h"

namespace game {

// For a player without hearts: a refill, a video, or friends. As soon as the player has a heart, from any
// source, the popup closes, and the level that the player wanted starts. Players who close the popup on the
// level screen go home.
class OutOfLivesPopUp : public LivesShopPopup {
public:
    static constexpr rt::Name NAME = "OutOfLivesPopUp";

    // Origins: what opened the popup
    static constexpr std::string_view MAP = "map";        // the arrival at home
    static constexpr std::string_view BUTTON = "button";  // the top bar's heart
    static constexpr std::string_view EVENT = "event";    // a level that could not start, even outside events
    static constexpr std::string_view MINIMAP_EVENT = "minimap_event";

    explicit OutOfLivesPopUp(std::string_view origin, rt::Action play = &playOn);
    const std::string& origin() const { return _origin; }
    static OutOfLivesPopUp* testInstance();  // the one on screen, or none

    void onBuy();
    void onVideo();
    void onAsk();
    void offerTheInbox();
    void onOpenInbox();
    // After a video: starts the level or, if the popup was opened from an event's map, opens that map again.
    static void startLevel(std::string_view origin);

    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;

    static AbstractStoreObject offer();
    static void playOn();  // starts the level that was asked for: an event's, or the current level
    void whenNothingIsAbove(rt::Action);
    void onPurchaseComplete(bool bought, int hearts);
    void onVideoFailed();
    void checkLives();
    bool offerHeartBack();
    bool isOverALevel() const;

    double _price = 0;  // the price shown, even if the configuration changes meanwhile
    std::string _origin, _activeScreen;
    rt::Action _play;
    bool _preventCRMFromOpening = false;
    rt::Handle _awaitingVideo, _awaitingTheTop;
    ContainerButton *_Buy_button = nullptr, *_Ask_button = nullptr, *_Inbox_button = nullptr;
    ContainerButton *_button_close = nullptr, *_adsense_button = nullptr;
    rt::TextField *_lifeToBuy = nullptr, *_buyCostTF = nullptr;
    rt::Image* _buttonHeart = nullptr;
    rt::Container* _content = nullptr;
};

}  // namespace game
