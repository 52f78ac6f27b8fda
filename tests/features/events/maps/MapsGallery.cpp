#include "SampleMaps.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;
using namespace test;

auto showing(const char* popup, const char* theme, const char* progress = "{}", const char* changes = "{}") {
    return [=](Player& game) {
        game.toHub(6);
        runMap(theme, changes);
        changeProgress("it", progress);
        NamedPopups::display(popup, {.eventId = "it", .amount = 2});
    };
}

auto marketShowing(const char* popup, const char* progress = "{}") {
    return [=](Player& game) {
        game.toHub(6);
        const EventDef& market = runMarket(game);
        UserEventProgressVO::edit("it", [](UserEventProgressVO& made) {
            for (const auto& [stall, owner] : {std::pair{0u, 0}, {1, 0}, {4, 0}, {6, 1}, {8, 1}, {9, 1}})
                made.territoryNodes[stall].set("owner", owner);
        });
        changeProgress("it", progress);
        const int level = saved().territoryNodes[2]["level"].toInt();
        BootstrapConfig::getLevelDictionary().find(level)->source = "it";
        NamedPopups::display(popup, {.eventId = market.id, .levelId = level});
    };
}

constexpr const char* FOURTH = R"({"currentProgress": 3, "previousProgress": 3, "keys": 4})";

const Exhibit TRAIL{"trail", showing("MiniMapDisplayPopup", "WetAndWild", FOURTH)};
const Exhibit GATES{"trail_gates", showing("MiniMapDisplayPopup", "BnB", FOURTH)};
const Exhibit MUD{
    "trail_mud",
    showing("MiniMapDisplayPopup", "WetAndWild", R"({"currentProgress": 1})",
            R"({"minimap": {"nodeCovering": "node_cover_mud", "nodeCleanItem": "node_sponge"}})")};
const Exhibit TRAIL_INTRO{"trail_intro", showing("EventWetIntroPopup", "WetAndWild")};
const Exhibit TRAIL_HELP{"trail_help", showing("EventHelpPopup", "BnB")};
const Exhibit TRAIL_PRIZE{"trail_prize", showing("EventRewardInfoPopup", "WetAndWild")};
const Exhibit TRAIL_HARD{"trail_hard", showing("EventHardLevelsPopup", "WetAndWild")};
const Exhibit TRAIL_RERUN{"trail_rerun", showing("EventRerunPopup", "WetAndWild")};
const Exhibit JAR{"jar",
                  showing("MinimapPointsPopup", "firefly", R"({"count": 5, "completedGoals": ["small"]})")};
const Exhibit CARTS{
    "carts",
    showing("MinimapTerritoryPopup", "carts",
            R"({"territoryNodes": [2, 0, 2, 1, 0, 0], "eventModPosition": 4, "shownPopups": ["help"]})")};

const Exhibit MARKET{"market", marketShowing("TerritoryDisplayPopup",
                                             R"({"completedGoals": ["small"], "claimedGoals": ["small"]})")};
const Exhibit MARKET_WON{
    "market_won", marketShowing("TerritoryDisplayPopup", R"({"completedGoals": ["small", "medium", "large"],
                                                                                  "claimedGoals": ["small", "medium", "large"]})")};
const Exhibit MARKET_NEW{"market_new_round",
                         marketShowing("TerritoryDisplayPopup", R"({"roundPlayed": true})")};
const Exhibit MARKET_INTRO{"market_intro",
                           marketShowing("EventTerritoryIntroPopup", R"({"shownPopups": ["FTUE"]})")};
const Exhibit MARKET_HELP{"market_help", marketShowing("EventTerritoryHelpPopup")};
const Exhibit MARKET_RIVAL{"market_help_rival", marketShowing("EventTerritoryHelp02Popup")};
const Exhibit MARKET_PRIZES{"market_prizes",
                            marketShowing("EventTerritoryRewardInfoPopup", R"({"count": 3})")};
const Exhibit MARKET_STALL{"market_stall_won", marketShowing("EventTerritoryCompletePopup")};

}  // namespace
