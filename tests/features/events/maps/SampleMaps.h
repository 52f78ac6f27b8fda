#pragma once
#include "../SampleEvents.h"
#include "features/events/EventClock.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "services/worlds/LevelDictionary.h"

namespace test {

// Runs a shipped template with the id "it"; `changes` overrides its members.
inline const game::EventDef& runMap(std::string_view theme, std::string_view changes = "{}") {
    const game::EventDef& event =
        runEvent("it", rt::toJson(rt::parseJson(changes).set("defaultConfigId", theme)));
    game::BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(event.levelFiles);
    return event;
}

inline game::MinimapEventLevelFlowManager& flowOf(const game::EventDef& event) {
    return game::Singleton::eventManager().mapFlowOf(event);
}

inline game::UserEventProgressVO saved() {
    return game::UserEventProgressVO::of("it");
}

// The market, shortly after the start of its first round.
inline const game::EventDef& runMarket(Ground& ground, std::string_view changes = "{}") {
    const game::EventDef& market = runMap("market", changes);
    ground.wait(0.1);
    market.territory->init(market);
    return market;
}

inline void winStall(const game::EventDef& market, std::size_t stall) {
    const int round = market.territory->roundId(market, game::EventClock::now());
    game::UserEventProgressVO::edit("it", [round](auto& progress) { progress.territoryRoundIndex = round; });
    const int level = saved().territoryNodes[stall]["level"].toInt();
    game::BootstrapConfig::getLevelDictionary().find(level)->source = "it";
    market.onLevelWin(level, "it");
}

}  // namespace test
