#include "features/events/contests/EventLeaderboardModule.h"

#include "features/events/EventDef.h"
#include "features/events/EventKind.h"
#include "services/Singleton.h"
#include "services/player/LocalPersist.h"

namespace game {
namespace {

using namespace EventTypes;
using rt::Value;

const EventKinds::Entry RACES{EVENT_TYPE_LEADERBOARD_FIRST, {}};
const EventKinds::Entry LEGENDS{EVENT_TYPE_LEADERBOARD_LEGEND, {}};
const EventKinds::Entry BOARDS{EVENT_TYPE_LEADERBOARD_SIMPLE,
                               {.score = &UserEventProgressVO::collectionScore}};

}  // namespace

void EventLeaderboardModule::belongTo(const EventDef& event) {
    readMilestones(leaderboard["scoreRewards"], "scoreToBeat", std::string(event.id).append("_"));
    _rankTable = leaderboard["rewards"];
    if (!user)
        readGroupData(Singleton::localPersist().localData().localFetchTopUsersResponse[event.id], event.id);
}

void EventLeaderboardModule::setUserDummy() {
    user = GSUserInfo{.id = LOADING, .display = {.name = LOADING}};
    users = {*user};
}

void EventLeaderboardModule::readGroupData(const Value& data, std::string_view eventId) {
    if (!data["user"].isObject()) return;
    user = GSUserInfo::from(data["user"], eventId);
    users = GSUtils::readUsers(data["users"], eventId);
    if (users.empty()) users = {*user};
    hasEnded = data["hasEnded"].toBool(hasEnded);
}

Value EventLeaderboardModule::getJSONGroupData(std::string_view eventId) const {
    if (!knowsThePlayer()) return Value::object();
    return Value::object({{"hasEnded", hasEnded},
                          {"leaderboardId", eventId},
                          {"totalUsers", users.size()},
                          {"user", user->toJSONObject()},
                          {"users", GSUtils::usersById(users)}});
}

const rt::FieldList& EventLeaderboardModule::fields() {
    using R = EventLeaderboardModule;
    static const rt::FieldList list(Standings::fields(), {{"_leaderboard", &R::leaderboard},
                                                          {"endScore", &R::endScore},
                                                          {"fastCalculate", &R::fastCalculate},
                                                          {"hasEnded", &R::hasEnded},
                                                          {"groupSize", &R::groupSize}});
    return list;
}

}  // namespace game
