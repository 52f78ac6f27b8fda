// The small popups around the race: before it, about it, and after it.
#pragma once
#include "features/events/race/RaceEventTracking.h"
#include "features/events/race/popups/RaceEventMainPopup.h"
#include "features/tutorial/DioramaTutorialStep.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Invites the player to the next race, and leads to the main popup.
class RaceEventStartRacePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RaceEventStartRacePopup";
    enum class Streak { Always, IfWon };  // whether to show the streak also after a loss

    explicit RaceEventStartRacePopup(Streak checkShowWinStreak = Streak::Always);
    void onStartRound();

    std::function<void()> playLevel;  // passed on to the main popup

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showStreak(int streak);

    Streak _checkShowWinStreak;
    rt::Container *_winStreakContainer = nullptr, *_rewardsLayout = nullptr;
    rt::TextField *_winStreakText = nullptr, *_goButtonText = nullptr;
    ContainerButton *_goButton = nullptr, *_closeButton = nullptr;
};

// Explains the race when the player comes home, until they have tapped its button once in this event. The
// help button opens it again.
class RaceEventIntroPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "race_event_intro_popup";
    enum class Occasion { Arrival, Help };

    explicit RaceEventIntroPopup(Occasion = Occasion::Arrival);

    std::function<void()> playLevel;  // passed on to the main popup

private:
    void bind(rt::Binder&) override;
    void init() override;
    void trackOpen(std::string_view) override { RaceEventTracking().trackPopupShown(NAME.text()); }

    Occasion _occasion;
    ContainerButton* _okButton = nullptr;
};

class RaceEventFinishedPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RaceEventFinishedPopup";
    explicit RaceEventFinishedPopup(std::optional<int> lostIn = {});

    void closePopUpFromBackButton() override;  // also removes the race's badge from home

private:
    void bind(rt::Binder&) override;
    void init() override;

    std::optional<int> _lostIn;  // the place in the last race, if below the podium
    ContainerButton* _okButton = nullptr;
    rt::TextField* _place = nullptr;
};

// `onClose` pays the prize and ends the race. The back key closes the popup without calling it, so the podium
// opens again later.
class RaceEventPodiumPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RaceEventPodiumPopup";
    RaceEventPodiumPopup(int place, rt::Action onClose);

private:
    void bind(rt::Binder&) override;
    void init() override;

    int _place;
    rt::Action _onClose;
    rt::Container* _badgesContainer = nullptr;
    ContainerButton* _tapAnywhereButton = nullptr;
};

// A page on which Orlo explains something about the race.
DioramaTutorialStep::Script raceNotice(std::string_view text);
void showRaceNotice(std::string_view text);

}  // namespace game
