#include "SampleEvents.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "services/player/LifeManager.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using namespace test;

auto showing(const char* popup, const std::string& event,
             std::function<void(const EventDef&)> prepare = nullptr, Flow flow = Flow::Own) {
    return [=](Player& game) {
        game.toHub(12);
        game.toLevel(4);
        game.waitForTheBoard();
        const EventDef& running = run(event, flow);
        progress([](auto& saved) { saved.currentProgress = 1; });
        Singleton::lifeManager().spendALife();
        if (prepare) prepare(running);
        showForLevel4(game, popup);
    };
}

auto potOf(int points) {
    return [points](const EventDef& event) {
        event.pointCollector->totalPoints = event.pointCollector->pointsAccumulated = points;
        progress([points](auto& saved) {
            saved.count = 4;
            saved.pointsCollected = 4 + points;
            saved.completedGoals = {"a"};
        });
    };
}

const Exhibit EXHIBITS[] = {
    {"trail_before", showing("MiniMapEventPlayLevelPopup", TRAIL)},
    {"teams_before", showing("TeamVsTeamPlayLevelPopup", TEAMS)},
    {"market_before", showing("TerritoryPlayLevelPopup", MARKET, [](auto&) { rivalHoldsTheStall(false); })},
    {"market_before_rival",
     showing("TerritoryPlayLevelPopup", MARKET, [](auto&) { rivalHoldsTheStall(true); })},
    {"trail_won", showing("MultiImageLevelCompletePopup", TRAIL)},
    {"teams_won", showing("TvtLevelCompletedPopup", TEAMS)},
    {"keys_won",
     showing(
         "CurrencyKeyEventCompletedPopup", GATES,
         [](auto&) { Singleton::user().setKeyLevelValue(Singleton::user().currentMapLevel(), 2, "e"); },
         Flow::MainMap)},
    {"harvest_won", showing(
                        "CollectionEventCompletedPopup", HARVEST,
                        [](auto&) { progress([](auto& saved) { saved.pvpScore = 420; }); }, Flow::MainMap)},
    {"showboat_won", showing("CollectorWinPopup", SHOWBOAT, potOf(2), Flow::MainMap)},
    {"showboat_won_full", showing("CollectorWinPopup", SHOWBOAT, potOf(8), Flow::MainMap)},
    {"fireflies_won", showing("PointsEventWinPopup", FIREFLIES, potOf(2))},
    {"fireflies_won_full", showing("PointsEventWinPopup", FIREFLIES, potOf(8))},
    {"market_lost", showing("TerritoryLevelFailedPopup", MARKET)},
    {"market_lost_by_a_member",
     showing("TerritoryLevelFailedPopup", MARKET, [](auto&) { Singleton::lifeManager().setMaxNumLife(8); })},
    {"teams_lost", showing("TvtLevelFailedPopup", TEAMS)},
    {"gate_shut", showing("BnBLevelFailedPopup", GATES)},
    {"market_are_you_sure", showing("AreYouSurePopup", MARKET)},
    {"first_try_are_you_sure", [](Player& game) {
         game.toLevel(6);
         game.swipeOnce();
         game.open<AreYouSurePopup>(6, "", "first_try_are_you_sure_popup");
     }}};

}  // namespace
