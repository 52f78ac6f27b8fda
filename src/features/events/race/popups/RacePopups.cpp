#include "features/events/race/popups/RacePopups.h"

#include "features/events/race/RaceEventRewardsController.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/rewards/RewardRows.h"
#include "services/bus/EventNotifications.h"
#include "services/texts/PlaceText.h"
#include "services/texts/TextManager.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

using namespace RaceEventConst;

const PopupClasses::Entry START{
    "RaceEventStartRacePopup", [](const PopupContext&) -> rt::Ref<BaseUIBuilderPopup> {
        return rt::make<RaceEventStartRacePopup>(RaceEventStartRacePopup::Streak::IfWon);
    }};
const PopupClasses::Entry INTRO{
    "RaceEventIntroPopup",
    [](const PopupContext&) -> rt::Ref<BaseUIBuilderPopup> { return rt::make<RaceEventIntroPopup>(); }};

void openMainPopup(std::function<void()> playLevel) {
    // While the player was reading, the event may have ended, or another invitation may have begun the round.
    if (!RaceEventPersistence::getInstance().isRoundActive() && !RaceEventSetup().canBeginARound())
        return void(rt::make<RaceEventFinishedPopup>()->insertFirstInQueue());
    const auto popup = RaceEventMainPopupFactory().getMainPopup();
    popup->playLevel = std::move(playLevel);
    popup->insertFirstInQueue();
}

}  // namespace

// ---- before a race ----

RaceEventStartRacePopup::RaceEventStartRacePopup(Streak checkShowWinStreak)
    : UIBuilderPopup(NAME, RaceEventConfigVO::get()->layouts.startRacePopup, BackKey::Closes),
      _checkShowWinStreak(checkShowWinStreak) {}

void RaceEventStartRacePopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("winStreakContainer", _winStreakContainer);
    b.need("winStreakText", _winStreakText);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("goButton", _goButton);
    b.need("goButtonText", _goButtonText);
    b.need("closeButton", _closeButton);
}

void RaceEventStartRacePopup::init() {
    UIBuilderPopup::init();
    const int streak = RaceEventPersistence::getInstance().getUserWinStreak();
    showStreak(streak);
    const Rewards prizes = RaceEventRewardsController().getRewards(streak, FIRST_PLACE);
    arrangeRewards(*_rewardsLayout, prizes);
    playLayoutTweens("onOpen");
    tap(_goButton, [this] { onStartRound(); });
    tap(_closeButton, [this] { closePopUp(); });
    if (!RaceEventConfigVO::get()->startRaceImprovements) return;
    _closeButton->setVisible(false);
    _goButtonText->setText(localized("narrative_segment_gotit_button"));
}

void RaceEventStartRacePopup::showStreak(int streak) {
    const int lastPlace = RaceEventPersistence::getInstance().getLastRacePosition();
    const bool onlyAfterAWin =
        _checkShowWinStreak == Streak::IfWon && RaceEventConfigVO::get()->startRaceImprovements;
    _winStreakContainer->setVisible(!onlyAfterAWin || (streak > 0 && lastPlace == FIRST_PLACE));
    const bool isLost = lastPlace >= FOURTH_PLACE;
    const char* text = isLost                     ? "race_event_next_race_lost"
                       : lastPlace == FIRST_PLACE ? "race_event_streak_label"
                                                  : "weekend_league_finalist_title";
    const std::string count = isLost ? placeText(lastPlace + 1) : std::to_string(streak);
    _winStreakText->setText(rt::StringUtil::replaceAll(localized(text), "{0}", count));
}

void RaceEventStartRacePopup::onStartRound() {
    openMainPopup(playLevel);
    closePopUp();
}

// ---- about the race ----

RaceEventIntroPopup::RaceEventIntroPopup(Occasion occasion)
    : UIBuilderPopup(NAME, RaceEventConfigVO::get()->layouts.introPopup, BackKey::Closes),
      _occasion(occasion) {}

void RaceEventIntroPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("okButton", _okButton);
}

void RaceEventIntroPopup::init() {
    UIBuilderPopup::init();
    playLayoutTweens("onOpen");
    _okButton->useTracking = false;
    tap(_okButton, [this] {
        if (_occasion == Occasion::Arrival) {
            RaceEventPersistence::getInstance().setIntroSeen(true);
            openMainPopup(playLevel);
        }
        RaceEventTracking().trackPopupClick(NAME.text(), "ok");
        closePopUp();
    });
}

// ---- after a race ----

RaceEventFinishedPopup::RaceEventFinishedPopup(std::optional<int> lostIn)
    : UIBuilderPopup(NAME, RaceEventConfigVO::get()->layouts.eventFinishedPopup, BackKey::Closes),
      _lostIn(lostIn) {}

void RaceEventFinishedPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("okButton", _okButton);
    b.need("place", _place);
}

// If the event ended between two races, its saved record still exists. Clears it for the next event.
void RaceEventFinishedPopup::init() {
    UIBuilderPopup::init();
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    if (race.isInProgress() && !race.isRoundActive()) race.clearRaceEvent();
    if (_lostIn) _place->setText(localized("event_reward_popup_rank") + " " + placeText(*_lostIn + 1));
    _place->setVisible(_lostIn.has_value());
    playLayoutTweens("onOpen");
    tap(_okButton, [this] { closePopUpFromBackButton(); });
}

// The back key removes the badge too, as the badge would only open this popup again.
void RaceEventFinishedPopup::closePopUpFromBackButton() {
    closePopUp();
    bus().send(NotificationType::REMOVE_RACE_BADGE);
}

RaceEventPodiumPopup::RaceEventPodiumPopup(int place, rt::Action onClose)
    : UIBuilderPopup(NAME, RaceEventConfigVO::get()->layouts.podiumPopup, BackKey::Closes), _place(place),
      _onClose(std::move(onClose)) {}

void RaceEventPodiumPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("badgesContainer", _badgesContainer);
    b.need("tapAnywhereButton", _tapAnywhereButton);
}

void RaceEventPodiumPopup::init() {
    UIBuilderPopup::init();
    for (int i = 0; i < _badgesContainer->numChildren(); ++i)
        _badgesContainer->childAt(i).setVisible(i == _place);
    if (_place == FIRST_PLACE) Singleton::particleEffects().confettiEffect(addParticleField());
    playSound(_place == FIRST_PLACE ? "stg_race_win" : "stg_race_podium");
    playLayoutTweens("onOpen");
    tap(_tapAnywhereButton, [this] { closeThen(std::move(_onClose)); });
}

// ---- Orlo's texts ----

DioramaTutorialStep::Script raceNotice(std::string_view text) {
    return {.parts = {{{"orlo_tooltip_04"}, std::string(text)}}, .layout = "race_event_tooltip"};
}

void showRaceNotice(std::string_view text) {
    rt::make<DioramaTutorialStep>(raceNotice(text), nullptr)->execute(DioramaTutorialStep::Show::AtOnce);
}

}  // namespace game
