#include "features/events/EventModules.h"

#include "features/events/EventDef.h"

namespace game {

Rewards Standings::getRewardsForRank(int rank) const {
    const auto bracket =
        std::ranges::find_if(rankRewards, [rank](auto& goal) { return rank <= goal.amount; });
    return bracket == rankRewards.end() ? Rewards() : bracket->rewards;
}

double EventTvtModule::getScoreFromUsers(const std::vector<Contestant>& team) {
    double sum = 0;
    for (const Contestant& member : team) sum += member.score;
    return sum;
}

const rt::FieldList& Contestant::fields() {
    using R = Contestant;
    static const rt::FieldList list{{"id", &R::id},
                                    {"name", &R::name},
                                    {"asset", &R::asset},
                                    {"rank", &R::rank},
                                    {"score", &R::score},
                                    {"initialVal", &R::initialVal},
                                    {"origin", &R::origin},
                                    {"subscriptionEnd", &R::subscriptionEnd},
                                    {"weekendLeagueDisqualified", &R::weekendLeagueDisqualified}};
    return list;
}

const rt::FieldList& Standings::fields() {
    using R = Standings;
    static const rt::FieldList list{{"user", &R::user},
                                    {"users", &R::users},
                                    {"rankPlacement", &R::rankPlacement},
                                    {"positions", &R::positions},
                                    {"milestoneRewards", &R::milestoneRewards},
                                    {"rankRewards", &R::rankRewards},
                                    {"finalRewards", &R::finalRewards}};
    return list;
}

const rt::FieldList& EventPvpModule::fields() {
    static const rt::FieldList list(Standings::fields(), {{"realResponse", &EventPvpModule::realResponse}});
    return list;
}

const rt::FieldList& EventTvtModule::fields() {
    static const rt::FieldList list(Standings::fields(), {{"groupId", &EventTvtModule::groupId},
                                                          {"opponentsIds", &EventTvtModule::opponentsIds},
                                                          {"opponents", &EventTvtModule::opponents}});
    return list;
}

const rt::FieldList& EventLeaderboardModule::fields() {
    using R = EventLeaderboardModule;
    static const rt::FieldList list(
        Standings::fields(),
        {{"endScore", &R::endScore}, {"hasEnded", &R::hasEnded}, {"groupSize", &R::groupSize}});
    return list;
}

const rt::FieldList& EventFakePvpDef::fields() {
    using R = EventFakePvpDef;
    static const rt::FieldList list(Standings::fields(), {{"scoreGoals", &R::scoreGoals},
                                                          {"questObject", &R::questObject},
                                                          {"showPvpLevel", &R::showPvpLevel},
                                                          {"addFakeTimeScores", &R::addFakeTimeScores},
                                                          {"fakeScoreTime", &R::fakeScoreTime},
                                                          {"percentageToFake", &R::percentageToFake},
                                                          {"minFakeTimeScore", &R::minFakeTimeScore},
                                                          {"maxFakeTimeScore", &R::maxFakeTimeScore}});
    return list;
}

}  // namespace game
