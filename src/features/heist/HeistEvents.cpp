#include "features/heist/HeistEvents.h"

#include "data/NumberRanges.h"
#include "features/heist/doors/HeistRewardsPool.h"
#include "runtime/clock/TimeSource.h"

namespace game {
namespace {

using Season = HeistEventsConfigVO::Season;

}  // namespace

void HeistEvents::build() {
    Object::build();
    parseTables();
}

void HeistEvents::parseTables() {
    _floors.clear();
    for (const auto& [id, table] : HeistEventsConfigVO::get()->tables)
        for (const auto& [floors, entry] : table)
            for (const int floor : rt::numbersIn(floors)) _floors[id][floor] = entry;
}

bool HeistEvents::isEventValid(int index) const {
    if (index == 0) return true;
    const auto config = HeistEventsConfigVO::get();
    if (index < 0 || index >= int(config->events.size())) return false;
    const Season& season = config->events[index];
    const double now = double(rt::now());
    return season.enabled && now >= season.startTime.value_or(now) && now <= season.endTime.value_or(now);
}

int HeistEvents::getCurrentValidEventIndex() const {
    const int seasons = int(HeistEventsConfigVO::get()->events.size());
    for (int index = 1; index < seasons; ++index)
        if (isEventValid(index)) return index;
    return 0;
}

std::string HeistEvents::getSeasonKey(int index) const {
    const auto config = HeistEventsConfigVO::get();
    return index >= 0 && index < int(config->events.size()) ? config->events[index].seasonId : "";
}

std::vector<std::string> HeistEvents::getFeaturedRewards(int index) const {
    const auto config = HeistEventsConfigVO::get();
    if (!isEventValid(index) || config->events.empty()) return {};
    return config->events[index].featuredRewards;
}

const HeistEvents::Floor* HeistEvents::findFloor(int index, int floor, Text table) const {
    const auto config = HeistEventsConfigVO::get();
    if (!isEventValid(index) || config->events.empty()) return nullptr;
    auto floors = _floors.find(table.empty() ? Text(config->events[index].tableId) : table);
    if (floors == _floors.end() && table.empty() && index > 0) floors = _floors.find(DEFAULT_TABLE);
    if (floors == _floors.end()) return nullptr;
    const auto found = floors->second.find(floor);
    return found == floors->second.end() ? nullptr : &found->second;
}

bool HeistEvents::isGoldenVault(int index, int floor) const {
    const std::string rarity = getFloorRarity(index, floor);
    return rarity == GOLD || rarity == JACKPOT;
}

std::string HeistEvents::getFloorRarity(int index, int floor) const {
    const Floor* found = findFloor(index, floor);
    return found ? found->floorRarity : "";
}

HeistPool HeistEvents::getPoolObject(int index, int floor, Text table) const {
    const Floor* found = findFloor(index, floor, table);
    return found ? HeistEventsConfigVO::get()->rewardsPools.get(found->rewardId) : HeistPool();
}

std::optional<HeistRewardDef> HeistEvents::getRewardsForEventByFloor(int index, int floor,
                                                                     std::vector<int>& excludeRewards,
                                                                     bool golden, Text table) const {
    return HeistRewardsPool(getPoolObject(index, floor, table))
        .getRandomRewardDefFromPool(golden, excludeRewards);
}

// ---- the document ----

Config<HeistEventsConfigVO> HeistEventsConfigVO::get() {
    return BootstrapConfig::getConfig<HeistEventsConfigVO>(ConfigsNames::HEIST_EVENTS_CONFIG);
}

const rt::FieldList& HeistEventsConfigVO::fields() {
    using C = HeistEventsConfigVO;
    static const rt::FieldList list{
        {"events", &C::events}, {"tables", &C::tables}, {"rewards_pools", &C::rewardsPools}};
    return list;
}

const rt::FieldList& HeistEventsConfigVO::Season::fields() {
    static const rt::FieldList list{
        {"enabled", &Season::enabled},   {"startTime", &Season::startTime},
        {"endTime", &Season::endTime},   {"tableId", &Season::tableId},
        {"seasonId", &Season::seasonId}, {"featuredRewards", &Season::featuredRewards}};
    return list;
}

const rt::FieldList& HeistEventsConfigVO::Floor::fields() {
    static const rt::FieldList list{{"rewardId", &Floor::rewardId}, {"floorRarity", &Floor::floorRarity}};
    return list;
}

const rt::FieldList& HeistPoolEntry::fields() {
    using E = HeistPoolEntry;
    static const rt::FieldList list{{"rewardId", &E::rewardId},
                                    {"quantity", &E::quantity},
                                    {"weightNormalVault", &E::weightNormalVault},
                                    {"weightGoldenVault", &E::weightGoldenVault},
                                    {"rarity", &E::rarity},
                                    {"replacement", &E::replacement}};
    return list;
}

}  // namespace game
