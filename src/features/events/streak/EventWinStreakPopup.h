#pragma once
#include "features/events/popups/EventPopup.h"

namespace game {

// The streak: a meter with three steps, each with its truck and its rewards. After a level it animates the
// change, once. If the win has reached a step, EventWinStreakUpgradePopup opens next.
class EventWinStreakPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventWinStreakPopup";
    static constexpr std::size_t STEPS = 3;

    // `result` is "win" or "lose"; if it is empty, the popup only shows the current streak.
    explicit EventWinStreakPopup(const EventDef&, std::string_view result = {});

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    static float fillOf(const EventWinStreakDef&, double wins);  // how full the meter is, 0 to 1
    float fill() const { return _fill; }

protected:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    virtual void applyVIPChanges(bool active);
    bool checkForUpgrade() const;
    void setMultiplePrizes(rt::Container& prize, const Rewards&);

private:
    void showFill(float);
    void showWins(double);
    void moveMeter(float from, float to);
    void playWin(double winsShown, double wins);
    void playLoss(double winsLost);
    void lightOnly(int step);
    void burstAt(int step, std::vector<rt::Name> presets, std::string_view sound);

    EventWinStreakDef _streak;
    std::string _result;
    bool _upgrade = false;
    int _completed = -1;  // the highest step reached before the streak last changed; -1: none
    float _fill = 0;
    rt::Rect _meter;
    std::array<rt::TextField*, STEPS> _wins{};
    std::array<rt::Container*, STEPS> _prizes{}, _trucks{};
    rt::TextField *_winAmount = nullptr, *_playText = nullptr, *_warning = nullptr;
    rt::Container* _fillbar = nullptr;
    rt::DisplayObject *_fillbarGlow = nullptr, *_flame = nullptr;
    ContainerButton *_playBtn = nullptr, *_helpButton = nullptr, *_button_close = nullptr;
};

}  // namespace game
