#pragma once
#include "features/rewards/RewardDef.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class IDailyBonusManager;
class PrizeWheel;

// The base of two popups: the daily wheel, and the wheel on some days of the login calendar. The prize is
// granted when the wheel starts to turn.
class WheelPopup : public UIBuilderPopup {
public:
    static constexpr rt::Message<> PAID{"wheelPaid"};  // sent by the popup as soon as the prize is granted

protected:
    WheelPopup(rt::Name popupName, IDailyBonusManager& dailyBonus)
        : UIBuilderPopup(popupName, "daily_wheel"), _dailyBonus(dailyBonus) {}

    void bind(rt::Binder&) override;
    void init() override;
    void fillSlots();  // before a spin; a turning wheel keeps its prizes
    void spin();
    virtual void onStopped(rt::Ref<BaseUIBuilderPopup> rewardPopup) = 0;  // null if there is nothing to show

    IDailyBonusManager& _dailyBonus;
    rt::TextField* _title = nullptr;
    rt::TextField* _hint = nullptr;
    ContainerButton* _spinButton = nullptr;
    rt::TextField* _buttonText = nullptr;
    rt::Image* _adIcon = nullptr;
    ContainerButton* _button_close = nullptr;

private:
    void showTheme();

    rt::Scope _untilTheSpin{*this};
    PrizeWheel* _wholeWheel = nullptr;
    rt::Image* _dailywheel_header = nullptr;
};

// One spin a day, and one more for a video.
class DailyWheelPopup : public WheelPopup {
public:
    static constexpr rt::Name NAME = "DailyWheelPopup";
    static constexpr std::string_view VIDEO_ZONE = "DailyBonus";
    explicit DailyWheelPopup(IDailyBonusManager& dailyBonus) : WheelPopup(NAME, dailyBonus) {}

    void onSpin();

private:
    void init() override;
    void onStopped(rt::Ref<BaseUIBuilderPopup> rewardPopup) override;
    void onExitCallback() override;
    void offerRespin();
    void onWatchVideo();
    void announceClaim();

    bool _offersRespin = false, _adWatched = false;
    bool _owesAnnouncement = false;
};

// The wheel on some days of the login calendar. It turns once, and the popup stays open until then.
class SpinWheelPopup : public WheelPopup {
public:
    static constexpr rt::Name NAME = "SpinWheelPopup";
    explicit SpinWheelPopup(IDailyBonusManager&, rt::Action onClose = nullptr);  // runs after the prize popup

private:
    void init() override;
    void onStopped(rt::Ref<BaseUIBuilderPopup> rewardPopup) override;

    rt::Action _onClose;
};

}  // namespace game
