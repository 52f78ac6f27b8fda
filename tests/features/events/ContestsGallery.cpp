#include "SampleEvents.h"
#include "features/events/EventClock.h"
#include "features/events/popups/EventPopup.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using namespace test;

void runShipped(std::string_view name) {
    const bool hasTeams = name == "tug";
    rt::Value entry = rt::Value::object({{"defaultConfigId", name}});
    if (hasTeams)
        entry.set("tvt",
                  rt::parseJson(
                      R"({"groupId": "a", "opponentsIds": ["b"], "opponents": {"b": [{"score": 410}]}})"));
    if (name == "league") entry.set({"preEvent", "endTime"}, EventClock::now() + 5 * HOUR);
    name == "harvest" ? runEvent("it", rt::toJson(entry))
                      : runContest("it", hasTeams ? "tvt" : "pvp", rt::toJson(entry), hasTeams ? 5 : 25);

    EventDef& event = *Singleton::eventManager().editEvent("it");
    if (event.pointCollector) event.pointCollector->totalPoints = 8;
    if (!event.isWeekendLeague()) return;
    event.pvp->group.users = event.pvp->users;
    event.pvp->group.setDisqualifyUsers(21, 22);
    event.pvp->users = event.pvp->group.users;
}

auto showing(const char* popup, const char* event, PopupContext context = {}) {
    context.eventId = "it";
    return [=](Player& game) {
        context.levelId > 0 ? (game.toLevel(context.levelId), game.waitForTheBoard()) : game.toHub(30);
        runShipped(event);
        changeProgress("it", R"({"pvpScore": 640, "count": 23})");
        if (context.levelId > 0 && event == std::string_view("tug"))  // a level of the team's own map
            Singleton::sessionFlags().minimapCurrentFlow = "it";
        NamedPopups::queue(popup, context);
    };
}

void openLongestList(Player& game) {
    game.toHub(30);
    runContest("it", "pvp", R"({"defaultConfigId": "pie"})", 100);
    NamedPopups::queue("PvpLeaderboardPopup", {.eventId = "it"});
}

auto cupTab(const char* tab) {
    return [=](Player& game) {
        game.toHub(6);
        runCup();
        Singleton::eventManager().editEvent("first")->leaderboard->hasEnded = true;
        NamedPopups::queue("DizzyOffLeaderboardBasePopup", {.eventId = "fizz", .subject = tab});
    };
}

// With `isIn`, the server has confirmed the end of the round, and has sent the next rivals.
auto teamResult(bool isIn) {
    return [=](Player& game) {
        showing("EventTeamTimesUpPopup", "tug")(game);
        game.waitToSee("EventTeamTimesUpPopup", 5);
        game.wait(1);
        if (!isIn) return;
        bus().send(NotificationType::REWARDS_CLAIM_CONFIRMATION, {"it"});
        bus().send(NotificationType::NEW_GROUP_OBTAINED, {"it"});
    };
}

void endTheLeague(Player& game) {
    game.toHub(30);
    runShipped("league");
    changeProgress("it", R"({"collectionScore": 640})");
    game.runtime().time().advance(31 * 3600);  // its last round is over
    EventDef& league = *Singleton::eventManager().editEvent("it");
    league.expired = league.pvp->realResponse = true;
    NamedPopups::queue("WeekendLeagueRewardsPopup", {.eventId = "it"});
}

void openTeamMap(Player& game) {
    game.toHub(30);
    runShipped("tug");
    changeProgress("it", R"({"teamPicked": true})");
    EventPopup::openMap("it");
}

auto pressing(const char* button) {
    return [=](Player& game) {
        game.press(button);
        game.wait(4);
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
    };
}

const Exhibit EXHIBITS[] = {
    {"contest_pie", showing("PvpLeaderboardPopup", "pie")},
    {"contest_of_a_hundred", openLongestList},
    {"contest_harvest", showing("EventLeaderboardPopup", "harvest")},
    {"contest_help", showing("EventHelpPopup", "pie")},
    {"contest_tiers", showing("EventLeaderBoardHelpPopupV2", "pie")},
    {"contest_tier_blocks", showing("EventLeaderboardHelpPopup", "harvest")},
    {"contest_prizes", showing("PVPCheckRewardsPopup", "pie")},

    {"contest_team_start",
     showing("EventTeamRoundStartPopup", "tug"),
     {.leave = [](Player&) { bus().send(NotificationType::FORCE_CLOSE_POPUPS); }}},
    {"contest_team_pick", showing("EventTeamPickPopup", "tug"), {.leave = pressing("team01_button")}},
    {"contest_team_map", openTeamMap, {.settleSeconds = 4}},
    {"contest_team_waits", teamResult(false), {.leave = [](Player& game) { game.wait(11); }}},
    {"contest_team_result", teamResult(true), {.settleSeconds = 2.3, .leave = pressing("playButton")}},
    {"contest_team_list", showing("EventTvTLearderboardPopup", "tug")},
    {"contest_team_prizes", showing("TeamVSTeamCheckRewardsPopup", "tug")},
    {"contest_team_quit",
     showing("EventTeamConfirmQuitGamePopUp", "tug"),
     {.leave = pressing("Resume_button")}},
    {"contest_team_sure", showing("EventTeamAreYouSurePopup", "tug", {.levelId = 5})},

    {"contest_showboat", showing("HighRollersIntroPopup", "HighRollers")},
    {"contest_showboat_prizes", showing("HighRollersCheckRewardsPopup", "HighRollers")},
    {"contest_showboat_quit", showing("HighRollersQuitPopup", "HighRollers")},
    {"contest_showboat_sure",
     showing("HighRollersAreYouSurePopup", "HighRollers", {.levelId = 5}),
     {.leave = pressing("giveup_button")}},

    {"contest_league_help", showing("EventWeekendLeagueHelpPopup", "league")},
    {"contest_league_register", showing("WeekendLeaguePreEventPopup", "league")},
    {"contest_league_list", showing("WeekendLeagueLeaderboardPopup", "league")},
    {"contest_league_prizes", showing("WeekendLeagueCheckRewardsPopup", "league")},
    {"contest_league_final", endTheLeague, {.leave = pressing("claimButton")}},

    {"contest_cup_first", cupTab("FIRST")},
    {"contest_cup_ranking", cupTab("current")},
    {"contest_cup_legends", cupTab("legends")}};

}  // namespace
