#include "features/events/contests/EventPvpModule.h"

#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "features/events/contests/BattleRoyalRoundsFlowManager.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/player/LocalPersist.h"

namespace game {

using rt::Value;

void EventPvpModule::afterRead(const Value&) {
    readMilestones(serverEvent["intermediateRewards"], "score", "");
    _rankTable = serverEvent["finalRewards"];
}

void EventPvpModule::belongTo(EventDef& event) {
    event.startTime = serverEvent["startTime"].toDouble(event.startTime);
    event.endTime = serverEvent["endTime"].toDouble(event.endTime);
    if (const double length = event.endTime - event.startTime; !levelFiles.empty()) {
        const double turn = length > 0 ? std::max(std::ceil((event.startTime - baseTime) / length), 1.0) : 1;
        event.levelFiles = levelFiles[std::size_t(std::fmod(turn, double(levelFiles.size())))];
    }
    if (!user) parse(event, Singleton::localPersist().localData().localGetGroupResponses[event.id]);
}

bool EventPvpModule::parse(const EventDef& event, const Value& answer) {
    if (!answer["group"].isObject() || answer["group"].empty()) return false;
    group = GSGroupData::from(answer["group"], event.id);
    if (event.isWeekendLeague()) BattleRoyalRoundsFlowManager::markUsers(event, group);
    groupId = group.id;
    users = group.users;
    if (const auto own = std::ranges::find_if(users, &GSUserInfo::isMe); own != users.end()) user = *own;
    if (answer.has("reward")) finalRewards = validatedRewards(answer["reward"]["rewards"]);
    return true;
}

Value EventPvpModule::toLocalCopy() const {
    return Value::object({{"group", group.toJSONObject()}});
}

// If no bot has a boost, up to three of the five best get one, as if they had bought it.
void EventPvpModule::boostBots(const EventDef& event) {
    Progress progress = event.progress();
    const double now = EventClock::now();
    if (std::ranges::none_of(progress.boosterBots, [now](const auto& boost) { return boost.second > now; })) {
        std::vector<std::string> candidates;
        for (const GSUserInfo& member : users)
            if (member.isBot() && member.score() > 0 && candidates.size() < 5)
                candidates.push_back(member.display.name);
        rt::runtime().random().shuffle(candidates);
        for (std::size_t i = 0; i < std::min<std::size_t>(candidates.size(), 3); ++i)
            progress.boosterBots[candidates[i]] = now + botBoosterTime;
        progress.save();
    }
    for (GSUserInfo& member : users)
        if (const double* end = progress.boosterBots.find(member.display.name); end && *end > now)
            member.display.data.set({"boostEndTimes", event.id}, *end);
}

const rt::FieldList& EventPvpModule::fields() {
    using R = EventPvpModule;
    static const rt::FieldList list(Standings::fields(), {{"botBoosterTime", &R::botBoosterTime},
                                                          {"minAmountOfPlayers", &R::minAmountOfPlayers},
                                                          {"baseTime", &R::baseTime},
                                                          {"levelFiles", &R::levelFiles},
                                                          {"groupId", &R::groupId},
                                                          {"_event", &R::serverEvent}});
    return list;
}

// ---- teams ----

bool EventTvtModule::parse(const EventDef& event, const Value& answer) {
    if (!answer["opponents"].isObject() || !EventPvpModule::parse(event, answer)) return false;
    opponents.clear();
    opponentsIds.clear();
    for (const auto& [id, team] : answer["opponents"].members()) {
        opponentsIds.push_back(id);
        GSUsers& members = opponents[id] = GSUtils::readUsers(team["users"], "");
        for (int rank = 0; GSUserInfo & member : members) member.rank = rank++;
    }
    return true;
}

Value EventTvtModule::opponentsToJSONObject() const {
    Value teams = Value::object();
    for (const auto& [id, members] : opponents) teams.set({id, "users"}, GSUtils::usersById(members));
    return teams;
}

const GSUsers& EventTvtModule::getUsersFromOpponentsId(std::string_view opponentId) const {
    static const GSUsers NOBODY;
    const GSUsers* named = opponents.find(opponentId);
    return named ? *named : opponents.empty() ? NOBODY : opponents.begin()->second;
}

std::string EventTvtModule::getWinningGroupId() const {
    std::pair<std::string, double> best{groupId, ownScore()};
    for (const auto& [id, members] : opponents)
        if (const double total = GSUtils::getScoreFromUsers(members); total > best.second) best = {id, total};
    return best.first;
}

int EventTvtModule::getGroupIndex(std::string_view id) const {
    if (id != groupId && std::ranges::count(opponentsIds, id) == 0) return -1;
    return int(groupId < id) +
           int(std::ranges::count_if(opponentsIds, [id](auto& other) { return other < id; }));
}

const rt::FieldList& EventTvtModule::fields() {
    using R = EventTvtModule;
    static const rt::FieldList list(EventPvpModule::fields(),
                                    {{"opponentsIds", &R::opponentsIds}, {"opponents", &R::opponents}});
    return list;
}

}  // namespace game
