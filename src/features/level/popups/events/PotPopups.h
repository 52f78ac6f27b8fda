// After a win that has added to a pot, the player keeps the pot or risks it on the next level.
#pragma once
#include "features/level/popups/events/EventWonPopups.h"

namespace game {

// The high rollers' popup, for levels of the main map.
class CollectorWinPopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "CollectorWinPopup";
    CollectorWinPopup(LevelResult, std::string eventId);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void checkEvents() override;
    void onNextButton() override;               // keeps the pot
    void onExit() override { onNextButton(); }  // otherwise the next win would overwrite the pot
    void onBet();
    void showFullPot();
    bool choose(std::string_view click);  // false if the player has already chosen

    bool _chosen = false;
    ContainerButton *_helpButton = nullptr, *_betButton = nullptr, *_leaderboardButton = nullptr;
    rt::TextField *_coinAmount = nullptr, *_totalCoins = nullptr, *_descText = nullptr;
    rt::DisplayObject* _backgroundFrame = nullptr;
};

// The Firefly Jar's popup, with a bar of goals.
class PointsEventWinPopup : public EventLevelCompletedPopup {
public:
    static constexpr rt::Name NAME = "PointsEventWinPopup";
    PointsEventWinPopup(LevelResult, std::string eventId);

    void onExit() override;

private:
    void build() override;
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void onNextButton() override;  // collects the points
    void onDouble();
    void moveOn(void (*step)(const EventDef&));

    void showGoals(const EventDef&, std::size_t reached);
    void showJar(const EventDef&, std::size_t reached);
    float barScaleAt(const EventDef&, double points, std::size_t reached) const;
    void flyPoints(int pot);

    enum class Step { Choosing, Collecting, Done };
    Step _step = Step::Choosing;
    float _fullBarScale = 1, _fullBarWidth = 0, _newBarScale = 1;

    rt::TextField *_pointsText = nullptr, *_collectText = nullptr, *_doubleText = nullptr;
    rt::DisplayObject *_pointsBar = nullptr, *_collectBox = nullptr, *_barDna = nullptr;
    rt::DisplayObject *_speechboxCollect = nullptr, *_speechboxDouble = nullptr;
    rt::Container *_indicators = nullptr, *_prizes = nullptr, *_compositeImage = nullptr;
    rt::Image* _collectDna = nullptr;
    ContainerButton *_button_double = nullptr, *_helpButton = nullptr;
};

}  // namespace game
