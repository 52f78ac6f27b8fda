#pragma once
#include "features/events/contests/Standings.h"

namespace game {

// The player's group in a versus event, as last received. Contests sends the requests.
struct EventPvpModule : Standings {
    static constexpr std::string_view FINAL_REWARD = "finalReward";

    double botBoosterTime = 0;
    // In a league group of at most this size, RoundDef's `disqualifyLessDef` says how many players a round
    // eliminates. In a larger group, its `disqualifyDef` does.
    int minAmountOfPlayers = 0;
    double baseTime = 0;
    std::vector<std::vector<std::string>> levelFiles;  // each run since `baseTime` uses the next list
    rt::Value serverEvent;

    std::string groupId;
    GSGroupData group;
    bool realResponse = false;  // true if the standings are the server's, not cached ones

    void belongTo(EventDef&);
    virtual bool parse(const EventDef&, const rt::Value& answer);  // false if the response has no group
    virtual rt::Value toLocalCopy() const;
    void boostBots(const EventDef&);
    void resetGSValues() { finalRewards.reset(); }

    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override {
        return user && !user->weekendLeagueDisqualified;
    }

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);
};

// The group is the player's team. It plays one round against the opponents' group.
struct EventTvtModule : EventPvpModule {
    std::vector<std::string> opponentsIds;
    rt::OrderedMap<GSUsers> opponents;

    bool parse(const EventDef&, const rt::Value& answer) override;
    rt::Value toLocalCopy() const override {
        return EventPvpModule::toLocalCopy().set("opponents", opponentsToJSONObject());
    }
    rt::Value opponentsToJSONObject() const;

    const GSUsers& getUsersFromOpponentsId(std::string_view opponentId = {}) const;  // first team by default
    double ownScore() const { return GSUtils::getScoreFromUsers(users); }
    double rivalScore() const { return GSUtils::getScoreFromUsers(getUsersFromOpponentsId()); }
    std::string getWinningGroupId() const;  // in a tie, the player's team
    bool isWinning() const { return getWinningGroupId() == groupId; }
    int getGroupIndex(std::string_view id) const;  // the same on every device; -1 for an unknown team

    static const rt::FieldList& fields();
};

}  // namespace game
