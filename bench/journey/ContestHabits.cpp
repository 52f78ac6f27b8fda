// Wins count for the contests automatically. The traveller looks at the rank once a day, enters the league,
// and risks the Showboat's pot until it is large enough to bank.
#include "Traveller.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"

namespace journey {
namespace {

constexpr int BOLDEST_POT = 20;

bool joinTheLeague(Traveller& player) {
    const game::EventDef* league = game::Singleton::eventManager().getInTimeEvent("PVP", "WL");
    return league && !player.nature.saves && league->preEvent && !league->progress().registered &&
           game::EventClock::now() < league->preEvent->endTime &&
           Traveller::coins() >= league->preEvent->purchase_registration["cost_amount"].toInt() &&
           player.visit("WLBadge");
}

bool lookAtTheContests(Traveller& player) {
    return std::ranges::any_of(std::array{"COEBadge", "PVPBadge", "HREBadge", "turboButton"},
                               [&player](const char* button) { return player.visitOnceADay(button); });
}

bool registerOrLeave(Traveller& player) {
    return player.pressIfReachable("purchaseButton") || player.pressIfReachable("registerButton") ||
           player.dismiss();
}

bool betOrBank(Traveller& player) {
    const game::EventDef* showboat = game::Singleton::eventManager().getActiveEvent("HRE");
    const bool dares =
        showboat && showboat->pointCollector->totalPoints < BOLDEST_POT && player.wantsToPlay();
    return (dares && player.pressIfReachable("betButton")) || player.pressIfReachable("button_next");
}

bool leave(Traveller& player) {
    return player.dismiss();
}

// For the popups of players who have finished the map: the largest button leads straight to another level.
bool playOn(Traveller& player) {
    return player.wantsToPlay() ? player.pressLargestButton() : player.dismiss();
}

bool giveUp(Traveller& player) {
    return player.pressIfReachable("giveup_button");
}

const Habit HABITS[] = {{Urge::Visit, joinTheLeague},
                        {Urge::Visit, lookAtTheContests},
                        {"WeekendLeaguePreEventPopup", registerOrLeave},
                        {"CollectorWinPopup", betOrBank},
                        {"EocIntroPopup", playOn},
                        {"EocPlayLevelPopup", playOn},
                        {"EocLevelCompletedPopup", playOn},
                        {"EocLevelFailedPopup", playOn},
                        {"EOCHudPopup", playOn},
                        {"DizzyOffPlayLevelPopup", playOn},
                        {"HighRollersIntroPopup", leave},
                        {"HighRollersAreYouSurePopup", giveUp},
                        {"EventTeamAreYouSurePopup", giveUp},
                        {"EventLeaderboardPopup", leave},
                        {"PvpLeaderboardPopup", leave},
                        {"WeekendLeagueLeaderboardPopup", leave},
                        {"EventTvTLearderboardPopup", leave}};

}  // namespace
}  // namespace journey
