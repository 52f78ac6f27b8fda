#include "board/definitions/LevelDef.h"
#include "board/session/Board.h"
#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/tracking/Facts.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/LoggingManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ConfigsModifier.h"
#include "services/config/GameConfigVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

static bool isForTheEndOfContent(std::string_view source) {
    const EventDef* event = Singleton::eventManager().getEvent(source);
    return event && event->eoc;
}

bool tracking::isEndOfContent(const LevelDef* level) {
    return level && isForTheEndOfContent(level->source);
}

namespace {

constexpr int LEVELS_PER_EPISODE = 20;
const std::string EOC = "EOC_";

// Counters of the board that have other names in the reports.
constexpr std::pair<const char*, const char*> RENAMED[] = {{"stars", "stars_won"},
                                                           {"total_matches", "matches"},
                                                           {"total_molotovs", "molotovs"},
                                                           {"shuffles", "shuffle"}};
constexpr std::pair<const char*, const char*> MATCH_TYPES_REDUCE[] = {
    {"match_4_row", "match_4"}, {"match_4_column", "match_4"}, {"match_5", "match_5"}};

Value aboutRoom(std::string_view levelHash, const LevelDef* level) {
    const bool isEOC = tracking::isEndOfContent(level);
    const RoundRecord round = RoundRecord::current();
    const int number = level ? level->numericId : round.mapLevel();
    const EventDef* flow = Singleton::eventManager().getActiveEventById(round.event);
    const std::string prefix = isEOC ? EOC : flow ? flow->defaultConfigId + "_" : "";

    Value map = Value::object({{"room_id", prefix + std::to_string(number)},
                               {"round_id", Singleton::user().getLevelValue(User::ATTEMPTS, number)},
                               {"room_ver", (isEOC ? EOC : "") + std::string(levelHash)},
                               {"isEvent", !round.event.empty()}});
    if (level && !level->copiedFrom.empty()) map.set("replaced_level_id", level->copiedFrom);
    return map;
}

Value winStreakRewards() {
    const EventDef* streak = Singleton::eventManager().runningStreak();
    if (!streak) return {};
    for (const EventGoalDef& goal : streak->getGoals()) {
        if (goal.amount > streak->progress().currentProgress) continue;
        std::string text;
        for (const RewardDef& reward : goal.rewards) text += (text.empty() ? "" : ",") + reward.toString();
        return text;
    }
    return {};
}

void addStakes(Value& map, const LevelDef* level) {
    map.set("win_streak_rewards", winStreakRewards());
    TrackingManager::addActiveEvents(map);
    const FirstTryWinManager& firstTry = Singleton::firstTryWinManager();
    if (level && firstTry.enabledOnLevel(level->numericId))
        map.set("target_stars",
                FirstTryWinManager::getStarsByWinAttempt(firstTry.getLevelAttempt(level->numericId)));
}

void addMetrics(Value& map, Value metrics) {
    Value folded = Value::object();
    for (const auto& [kind, name] : MATCH_TYPES_REDUCE)
        if (metrics["matches"].has(kind))
            folded.set(name, folded[name].toInt() + metrics["matches"][kind].toInt());
    for (const auto& [from, to] : RENAMED) metrics.set(to, metrics[from]).remove(from);
    if (metrics["dts"].empty()) metrics.remove("dts");
    for (const auto& [key, value] : metrics.members()) map.set(key, value);
    for (const auto& [key, value] : folded.members()) map.set(key, value);
}

// "g1", "g2", ...: the delivered share of each colour, or of each other kind of goal.
void addGoalFractions(Value& map, const Board& board) {
    if (!board.hasLevel() || board.level().mode == ObjectiveType::BOSS_BATTLE) return;
    struct Group {
        rt::Name type;
        Color color;
        int current = 0, max = 0;
    };
    std::vector<Group> groups;
    for (const LevelRequirementDef& goal : board.goals) {
        const Color color = goal.object_type == "match_object" ? goal.color : Color::NONE;
        auto group = std::ranges::find_if(
            groups, [&](const Group& it) { return it.type == goal.object_type && it.color == color; });
        if (group == groups.end()) group = groups.insert(group, {goal.object_type, color});
        group->current += goal.current;
        group->max += goal.value;
    }
    for (std::size_t i = 0; i < groups.size(); ++i)
        if (const auto& [type, color, current, max] = groups[i]; max > 0)
            map.set(std::string("g").append(std::to_string(i + 1)),
                    ((100 * current + max - 1) / max) / 100.0);
}

}  // namespace

void TrackingManager::roundStart(Text levelHash, const LevelDef* level) {
    Map map = withBalances(aboutRoom(levelHash, level)).set("level_cd", levelCd());
    map.set("round_id", map["round_id"].toInt() + 1);  // this attempt is not counted yet
    if (tracking::isEndOfContent(level)) map.set("isEvent", "EOC_EVENT");
    addStakes(map, level);
    pushToTrackingLib(GAME_START, map);
}

void TrackingManager::roundEnd(Text levelHash, const LevelDef* level, bool levelComplete,
                               const Value& roundMetrics) {
    Map map = withBalances(aboutRoom(levelHash, level)).set("level_cd", levelCd());
    if (!tracking::isEndOfContent(level)) {
        const int firstWin = Singleton::user().getLevelValue(
            User::FIRST_WIN_ATTEMPT, level ? level->numericId : RoundRecord::current().mapLevel());
        map.set("round_first_win_id", levelComplete && firstWin == 0 ? map["round_id"].toInt() : firstWin);
    }
    map.set("result_type", levelComplete ? "win" : roundMetrics["moves_left"].toInt() > 0 ? "quit" : "lose");
    map.set("game_mode", level ? level->mode : "Unknown");
    if (!level)
        Singleton::loggingManager().logMessage(LEVEL_METRICS,
                                               "[TrackingManager] Warning: RoundEnd without levelDef");

    ConfigsModifier& modifier = Singleton::configsModifier();
    map.set("modifier_config_name", modifier.isEnabled() ? modifier.name() : "");
    addMetrics(map, roundMetrics);
    addGoalFractions(map, Singleton::gameController().board());
    for (const char* phase : {"pregame", "ingame", "postgame"}) {
        map.set(phase, _boostersUsed[phase]);
        _boostersUsed.set(phase, 0);
    }
    addStakes(map, level);
    pushAndFlush(GAME_END, map);
}

void TrackingManager::levelUp(int newLevel) {
    if (newLevel > BootstrapConfig::getGameConfig()->maxOTAEpisodes * LEVELS_PER_EPISODE) return;
    const int attempts = Singleton::user().getLevelValue("statsAttempts", newLevel);
    pushToTrackingLib(
        LEVELUP, withActiveEvents(withBalances(
                     Map::object({{"room_id", newLevel}, {"round_id", attempts}, {"level_cd", newLevel}}))));
}

void TrackingManager::gameEpisodeUnlock(int newLevel) {
    pushToTrackingLib(GAME_EPISODE_UNLOCK, Map::object({{"item_id", newLevel}, {"level_cd", newLevel}}));
}

Value TrackingManager::getGamePowerUp(Text typeCD, const LevelDef* level, Map map) {
    const int room = whereThePlayerIs();
    const bool isEOC = level ? tracking::isEndOfContent(level)
                             : !isOnHub() && isForTheEndOfContent(RoundRecord::current().source);
    map.set("room_id", isEOC ? Value(EOC + std::to_string(room)) : room);
    map.set("round_id", roundId()).set("level_cd", levelCd()).set("type_cd", typeCD).set("move", 0);
    if (const Board& board = Singleton::gameController().board(); board.hasLevel()) {
        map.set("move", board.matchManager().move());
        const Config<QoLConfigVO> comforts = QoLConfigVO::get();
        if (board.matchManager().moveLeft() == comforts->lemurActivationMove() &&
            board.level().numericId >= comforts->lemurMinLevel())
            map.set("source", "danger_zone_lemur");
    }
    if (_boostersUsed.has(typeCD)) _boostersUsed.set(typeCD, _boostersUsed[typeCD].toInt() + 1);
    return withBalances(withActiveEvents(map));
}

void TrackingManager::gamePowerup(Text typeCD, Text itemId, const LevelDef* level) {
    pushValidated(GAME_POWERUP, getGamePowerUp(typeCD, level)
                                    .set("item_id", itemId)
                                    .set("item_bal", getItemBal(itemId))
                                    .set("item_qty", 1));
}

void TrackingManager::gamePowerUpCustomItem(Text typeCD, Map trackingData) {
    pushValidated(GAME_POWERUP, getGamePowerUp(typeCD, nullptr, std::move(trackingData)));
}

}  // namespace game
