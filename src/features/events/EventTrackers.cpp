// The analytics of each active event. Fields without a value are left out.
#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "features/events/maps/territory/TerritoryEnemyManager.h"

namespace game {
namespace {

using rt::Value;

struct IEventTracker {
    virtual ~IEventTracker() = default;
    virtual Value getTrackingData() const = 0;
};

class BaseEventTracker : public IEventTracker {
public:
    explicit BaseEventTracker(const EventDef& event) : _event(event), _progress(event.progress()) {}

    Value getTrackingData() const final {
        Value data;
        addTo(data);
        return data.set("type", _event.type).set("id", _event.id);
    }

protected:
    using Field = std::string_view;
    static constexpr Field LEVEL_BEATEN = "levelsBeaten", MAX_LEVELS = "maxLevels",
                           KEYS_AMOUNT = "keysAmount";
    static constexpr Field SCORE = "score", RANK = "rank", OBJECTIVE = "objective", RESETS = "resets";
    static constexpr Field TEAM_SCORE = "teamScore", ENEMY_TEAM_SCORE = "enemyTeamScore", WIN_ALL = "winAll";
    static constexpr Field CURRENT_ROUND = "currentRound", ROUND_DATA = "roundData", ROUND_NUM = "roundNum";
    static constexpr Field POINTS_COLLECTED = "pointsCollected", MULTIPLIER = "multiplier";
    static constexpr Field CURRENT_BET = "currentBet", ROUND_QUANTITY = "roundQty", STUN = "stun";
    static constexpr Field USER_TRUCK_QUANTITY = "userTruckQty", ENEMY_TRUCK_QUANTITY = "enemyTruckQty";
    static constexpr Field NEUTRAL_TRUCK_QUANTITY = "neutralTruckQty", GOALS_OBTAINED = "goalsObtained";
    static constexpr Field CURRENT_WIN_STREAK = "currentWinStreak";

    virtual void addTo(Value& data) const = 0;

    Value objective() const {
        const Value& quest = _event.getQuestObject();
        if (!quest.isObject()) return {};
        return quest["quest_type"].toString().append(" ").append(quest["target"].toString());
    }
    static Value placeIn(const auto& contest) {
        return contest && contest->user ? Value(contest->user->rank + 1) : Value();
    }

    const EventDef& _event;
    const UserEventProgressVO _progress;
};

struct CompositeEventTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        for (const EventDef& part : _event.subEvents()) data.set(part.id, part.getTrackingData());
    }
};

struct CollectionScoreTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        data.set(OBJECTIVE, objective()).set(SCORE, _progress.collectionScore);
    }
};

struct FoodTruckWarsEventTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        const EventTerritoryDef& territory = *_event.territory;
        const auto ownedBy = [this](int owner) {
            return std::ranges::count(_progress.territoryNodes, Value(owner),
                                      [](const Value& node) { return node["owner"]; });
        };
        const TerritoryEnemyManager* rival = EventTerritoryDef::enemyManager(_event);
        Value round;
        round.set(ROUND_NUM, territory.roundId(_event, EventClock::now()))
            .set(USER_TRUCK_QUANTITY, ownedBy(1))
            .set(ENEMY_TRUCK_QUANTITY, ownedBy(0))
            .set(NEUTRAL_TRUCK_QUANTITY, std::ssize(_progress.territoryNodes) - ownedBy(0) - ownedBy(1))
            .set(GOALS_OBTAINED, _progress.completedGoals.size())
            .set(STUN, rival ? rival->timesStunned() : 0);
        data.set(ROUND_QUANTITY, std::to_string(territory.roundId(_event, _event.endTime)))
            .set(ROUND_DATA, round);
    }
};

struct PvpCollectionEventTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        data.set(OBJECTIVE, objective())
            .set(SCORE, _progress.pvpScore)
            .set(POINTS_COLLECTED, _progress.pvpScore - (_progress.previousPvpScore + 1))
            .set(RANK, placeIn(_event.fakePvp));
    }
};

struct LeaderboardEventTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        if (const auto& user = _event.leaderboard->user)
            data.set(SCORE, user->score()).set(RANK, user->rank + 1);
    }
};

struct WinstreakEventTracking : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        data.set(CURRENT_WIN_STREAK, _progress.currentProgress)
            .set(GOALS_OBTAINED, _progress.claimedGoals.size());
    }
};

struct MinimapEventTracker : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        data.set(LEVEL_BEATEN, _progress.currentProgress);
        if (_event.minimap) data.set(MAX_LEVELS, _event.minimap->goals.size());
    }
};

struct WetAndWildEventTracker : MinimapEventTracker {
    using MinimapEventTracker::MinimapEventTracker;
    void addTo(Value& data) const override {
        MinimapEventTracker::addTo(data);
        data.set(RESETS, _progress.totalResets);
    }
};

struct BnBEventTracker : MinimapEventTracker {
    using MinimapEventTracker::MinimapEventTracker;
    void addTo(Value& data) const override {
        MinimapEventTracker::addTo(data);
        data.set(KEYS_AMOUNT, _progress.keys);
    }
};

struct TeamVsTeamEventTracking : MinimapEventTracker {
    using MinimapEventTracker::MinimapEventTracker;
    void addTo(Value& data) const override {
        MinimapEventTracker::addTo(data);
        const Value round = _event.roundsModule ? Value(_progress.currentRoundIndex + 1) : Value();
        data.set(RANK, placeIn(_event.tvt))
            .set(TEAM_SCORE, _event.tvt->ownScore())
            .set(ENEMY_TEAM_SCORE, _event.tvt->rivalScore())
            .set(CURRENT_ROUND, round)
            .set(RESETS, _progress.totalResets)
            .set(ROUND_DATA, Value().set(ROUND_NUM, round).set(WIN_ALL, _progress.tvtEndOfLevelsAmount));
    }
};

struct PointCollectorEventTracker : BaseEventTracker {
    using BaseEventTracker::BaseEventTracker;
    void addTo(Value& data) const override {
        data.set(SCORE, _progress.pointsCollected)
            .set(CURRENT_BET, _event.pointCollector->temporaryPoints)
            .set(MULTIPLIER, _event.pointCollector->pointsMultiplier);
    }
};

struct HighRollersEventTracking : PointCollectorEventTracker {
    using PointCollectorEventTracker::PointCollectorEventTracker;
    void addTo(Value& data) const override {
        PointCollectorEventTracker::addTo(data);
        data.set(RANK, placeIn(_event.pvp));
    }
};

}  // namespace

// If an event has several modules, the most specific one provides the data.
Value EventDef::getTrackingData() const {
    using namespace EventModuleTypes;
    if (composite) return CompositeEventTracking(*this).getTrackingData();
    if (pointCollector && defaultConfigId == HIGH_ROLLERS)
        return HighRollersEventTracking(*this).getTrackingData();
    if (pointCollector) return PointCollectorEventTracker(*this).getTrackingData();
    if (leaderboard) return LeaderboardEventTracking(*this).getTrackingData();
    if (collection || secondaryCollection) return CollectionScoreTracking(*this).getTrackingData();
    if (tvt) return TeamVsTeamEventTracking(*this).getTrackingData();
    if (fakePvp) return PvpCollectionEventTracking(*this).getTrackingData();
    if (territory) return FoodTruckWarsEventTracking(*this).getTrackingData();
    if (winstreak) return WinstreakEventTracking(*this).getTrackingData();
    if (minimap && defaultConfigId == WET_AND_WILD) return WetAndWildEventTracker(*this).getTrackingData();
    if (minimap && defaultConfigId == BNB) return BnBEventTracker(*this).getTrackingData();
    return Value::object();
}

}  // namespace game
