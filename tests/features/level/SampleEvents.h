// An event of each kind that has popups of its own around a level.
#pragma once
#include "Rounds.h"

#include "services/SessionFlagsVO.h"
#include "ui/popups/NamedPopups.h"

namespace test {

inline const std::string NODES = R"("goals": [
    {"id": "a", "level": 3, "amount": 3, "rewards": [{"name": "coins", "amount": 10}]},
    {"id": "b", "level": 4, "amount": 8, "rewards": [{"name": "coins", "amount": 20}]},
    {"id": "c", "level": 5, "amount": 15, "rewards": [{"name": "coins", "amount": 30}]}])";

inline const std::string TRAIL =
    R"("type": "LTM", "minimap": {"dispLayout": "trail_map_river", )" + NODES + R"(}, "popups": {
    "prelevel": {"image": "event_header_river"},
    "complete": {"images": ["event_header_river", "event_header_kite", "event_header_harvest"],
                 "texts": ["event_river_won_1", "event_river_won_2", "event_river_won_3"]}})";
inline const std::string GATES =
    R"("type": "LTM", "minimap": {"dispLayout": "trail_map_hill", "currency": "key", )" + NODES + "}";
inline const std::string TEAMS =
    R"("type": "TVT", "minimap": {"dispLayout": "trail_map_tug", )" + NODES + R"(},
    "tvt": {"groupId": "b7", "opponentsIds": ["a3"]},
    "groups": [{"preGame": "team_banner_blue", "winGame": "team_crest_blue"},
               {"preGame": "team_banner_red", "winGame": "team_crest_red"}])";
inline const std::string MARKET =
    R"("type": "ETT", "startTime": 1799999000000, "territory": {"roundDuration": 86400000, "stunDuration": 180000},
       "popups": {"minimap": {"layout": "event_market_map_popup"}})";
inline const std::string POT =
    R"("pointCollector": {"pointsMultiplier": 2, "streakCap": 3, "pointsMinCap": 1})";
inline const std::string SHOWBOAT = R"("type": "HRE", )" + POT;
inline const std::string FIREFLIES =
    R"("type": "CPE", "minimap": {"dispLayout": "event_firefly_map_popup", "levelBank": [6], )" + NODES +
    "}, " + POT + R"(, "popups": {"complete": {"compositeImageLayout": "points_event_fireflies"}})";
inline const std::string HARVEST = R"("type": "COE", "noticeImageLg": "event_header_harvest", "fakePvp": {
    "positions": [0, 410], "questObject": {"quest_type": "Drink Collection", "target": "red", "quantity": 2000},
    "scoreGoals": [{"id": "s", "amount": 500, "rewards": [{"name": "coins", "amount": 10}]},
                   {"id": "m", "amount": 1400, "rewards": [{"name": "coins", "amount": 20}]}]})";

enum class Flow { Own, MainMap };

// The event's id is "e".
inline const game::EventDef& run(const std::string& members, Flow flow = Flow::Own) {
    game::Singleton::eventManager().deactivateEvents();
    activate(R"({"id": "e", "enabled": true, )" + members + "}");
    game::Singleton::sessionFlags().minimapCurrentFlow = flow == Flow::Own ? "e" : "";

    return *game::Singleton::eventManager().getEvent("e");
}

inline void progress(const std::function<void(game::UserEventProgressVO&)>& change) {
    game::UserEventProgressVO::edit("e", change);
}

inline void rivalHoldsTheStall(bool held) {
    progress([held](auto& saved) {
        saved.territoryNodes = {rt::parseJson(R"({"level": 9, "owner": 0})"),
                                rt::Value::object({{"level", 4}, {"owner", held ? 0 : 2}})};
    });
}

inline void showForLevel4(Player& game, std::string_view popup) {
    game::NamedPopups::display(popup, {.eventId = "e", .levelId = 4, .score = 999'999, .stars = 3});
    game.wait(0.6);
}

}  // namespace test
