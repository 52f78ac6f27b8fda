// The documents that configure what happens around a level. Hard levels and the first-try win have headers of
// their own.
#pragma once
#include "services/config/BootstrapConfig.h"

#include <cmath>

namespace game {

struct RewardDef;

// How many extra moves the out-of-moves offer sells, by the number of fails.
struct DBAdditionConfigVO {
    struct Step {
        int threshold = 0, moves = 0;

        static const rt::FieldList& fields();
    };
    std::vector<Step> thresholdArray;  // ascending

    int movesFor(int fails) const;

    static Config<DBAdditionConfigVO> get();
    static const rt::FieldList& fields();
};

// The reward for watching a video after a won level, for each kind of live event.
struct PostGameVideoAdConfigVO {
    struct Entry {
        std::string type;  // a template of the rewards configuration
        int weight = 0;
        rt::Value amount;  // a number, or [min, max]
        std::string replacement;

        static const rt::FieldList& fields();
    };
    using Entries = std::vector<Entry>;
    Entries common, BnB, TheDizzyOff, WetAndWild, FoodTruckWars, TeamVsTeam, PvpCollection, WeekendLeague;

    std::optional<RewardDef> getReward(std::string_view kind = "common") const;  // none if nothing can be won

    static Config<PostGameVideoAdConfigVO> get();
    static const rt::FieldList& fields();
};

struct EveryoneHardStageVO {
    int global_moves_to_reduce = 0;  // above 0 it overrides moves_by_level
    double duration = NAN;           // milliseconds
    std::string description;
    std::map<int, int> moves_by_level;  // by the level's place in its world, from 1

    static const rt::FieldList& fields();
};

struct EveryoneHardConfigVO {
    rt::Value ab;
    bool enabled = false;
    int starting_level = 0;
    std::vector<int> difficulties_to_exclude, levels_to_exclude;
    std::vector<EveryoneHardStageVO> stages;

    static Config<EveryoneHardConfigVO> get();
    static const rt::FieldList& fields();
    friend void fromValue(const rt::Value&, EveryoneHardConfigVO&);  // ignores members that are ""
};

// Quality of life: the mascot that warns of the last moves, the speed-up button, and the board's shake.
struct QoLConfigVO {
    rt::Value ab, lemur, speedKing;
    bool shakeBoard = false;

    bool lemurEnable() const { return lemur["enabled"].toBool(); }
    bool lemurShow() const { return lemur["showLemur"].toBool(); }
    int lemurMinLevel() const { return lemur["minLevel"].toInt(); }
    int lemurActivationMove() const { return lemur["activationMove"].toInt(); }
    double lemurXPositionPercent() const { return lemur["xPositionPercent"].toDouble(NAN); }
    double lemurYPositionPercent() const { return lemur["yPositionPercent"].toDouble(NAN); }
    double lemurYInitialPositionPercent() const { return lemur["yInitialPositionPercent"].toDouble(NAN); }
    double lemurDuration() const { return lemur["duration"].toDouble(NAN); }
    double lemurShake() const { return lemur["shake"].toDouble(NAN); }
    double lemurTimeIn() const { return lemur["timeIn"].toDouble(NAN); }
    double lemurTimeOut() const { return lemur["timeOut"].toDouble(NAN); }
    bool speedKingEnabled() const { return speedKing["enabled"].toBool(); }
    double speedKingSpeed() const { return speedKing["speed"].toDouble(NAN); }

    static Config<QoLConfigVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
