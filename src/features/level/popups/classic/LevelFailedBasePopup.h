#pragma once
#include "features/level/popups/classic/ClassicLevelPopup.h"

namespace rt {
class FrameClip;
}

namespace game {

// The older popup after a loss, and the base of the events' popups: the lost heart bursts, and the player may
// get it back for a video or for coins. Unless the player chooses another try, closing it leaves the level.
class LevelFailedBasePopup : public ClassicLevelPopup {
public:
    static constexpr rt::Name NAME = "LevelFailedBasePopup";
    static inline rt::Weak<LevelFailedBasePopup> testInstance;

    explicit LevelFailedBasePopup(LevelDef, std::string eventId = {}, rt::Name popupName = NAME);

    void onExit() override;
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    enum class Hearts { AtOpening, Reload };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    virtual void initCenterImage() { showModePicture(Moment::Lose); }
    virtual void initTimerText() { startEventTimer(event(), _timerText); }
    virtual void checkEvents();
    virtual void onGreenBtnClick();
    virtual void onExitClick();
    void setHearts(Hearts);
    const EventDef* event() const;

    bool _forceExit = true;  // if still true when the popup closes, the player leaves the level
    rt::TextField *_title = nullptr, *_description = nullptr, *_timerText = nullptr;

private:
    void shortenHeartPanel();
    void prepareExplosion(rt::DisplayObject& slot);
    void onPlay() const;

    void loadLifeLostData();
    void showOffer(ContainerButton* button);  // null: shows the usual buttons
    void onVideo();
    void buyHearts(int amount);
    void onHeartsBack(int amount);

    std::string _eventId;
    int _buyHearthPrice = 0;
    rt::FrameClip* _explosion = nullptr;
    std::array<rt::Image*, 10> _hearts{};
    std::array<rt::DisplayObject*, 10> _heartSlots{};
    ContainerButton *_containerButtonReplay = nullptr, *_containerButtonReplay2 = nullptr,
                    *_button_close = nullptr, *_containerButtonOk = nullptr;
    ContainerButton *_adContainerButton = nullptr, *_purchaseHearthContainerButton = nullptr;
    rt::TextField *_adFreeText = nullptr, *_purchaseHearthPrice = nullptr, *_hearthCount = nullptr;
    rt::DisplayObject *_adContainer = nullptr, *_eventPrize = nullptr, *_hearthBackground = nullptr,
                      *_cornerStain = nullptr;
    rt::DisplayObject *_scale9Background = nullptr, *_extraScale9Background = nullptr,
                      *_scaleBackground = nullptr, *_backgroundDetails = nullptr;
};

// Adds the marks of a hard level, and a text about unlimited hearts.
class GenericLevelFailedPopup : public LevelFailedBasePopup {
public:
    static constexpr rt::Name NAME = "GenericLevelFailedPopup";
    explicit GenericLevelFailedPopup(LevelDef level, std::string eventId = {})
        : LevelFailedBasePopup(std::move(level), std::move(eventId), NAME) {}

private:
    void init() override;
};

}  // namespace game
