#include "features/events/contests/EventFakePvpDef.h"

#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "features/quests/Quest.h"
#include "features/social/identity/VantorIdentityManager.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

using rt::Value;

constexpr int PORTRAITS = 24;
constexpr const char* DEFAULT_PORTRAIT = "fb_portrait_orlo";
constexpr std::array NAMES{"Alder",  "Bramble", "Burdock", "Clover",  "Cress",  "Damson", "Dunlin",
                           "Fern",   "Gorse",   "Hazel",   "Juniper", "Larch",  "Linnet", "Mallow",
                           "Medlar", "Minnow",  "Nettle",  "Osier",   "Pipit",  "Quince", "Reed",
                           "Rowan",  "Sedge",   "Sorrel",  "Tansy",   "Teasel", "Willow", "Yarrow"};

// A name that neither the player nor another member of the group has, if there is one left.
std::string freeName(const Value& group) {
    auto names = NAMES;
    rt::runtime().random().shuffle(names);
    const std::string own = VantorIdentityManager::instance().displayName();
    const auto free = std::ranges::find_if(names, [&](const char* name) {
        return name != own && std::ranges::none_of(group.members(), [name](auto& user) {
                   return user.value["display"]["name"] == name;
               });
    });
    return free == names.end() ? names.front() : *free;
}

Value newcomer() {
    return Value::object({{"currentVal", 1}, {"initialVal", 1}});
}

double boosted(double gain, const QuestVO& quest) {
    if (quest.boosterBonusType == "multiplier") return std::ceil(gain * quest.boosterBonusAmount);
    if (quest.boosterBonusType == "fixed") return gain + quest.boosterBonusAmount;
    if (quest.boosterBonusType != "perScore" || quest.boosterBonusThreshold <= 0) return gain;
    return gain + std::floor(gain / quest.boosterBonusThreshold + 0.5) * quest.boosterBonusAmount;
}

}  // namespace

void EventFakePvpDef::belongTo(const EventDef& event) {
    replaceLockedUnlimitedBoosters(goals);
    replaceLockedUnlimitedBoosters(scoreGoals);
    _rankGoals.set(goals);
    _milestones.set(scoreGoals);
    if (questObject.isObject()) setQuest(event);
}

void EventFakePvpDef::setQuest(const EventDef& event) {
    questObject.set("id", event.id);
    const Value& quests = collection["quests"];
    if (!event.isRepeatable || quests.empty()) return;
    const double since = event.intervalTime > 0
                             ? (event.startTime - collection["baseTime"].toDouble()) / event.intervalTime
                             : 0;
    const Value& turn =
        quests[std::size_t(std::fmod(std::max(std::ceil(since) - 1, 0.0), double(quests.size())))];
    questObject.set("quest_type", turn["questType"]).set("target", turn["target"]);
}

Rewards EventFakePvpDef::getRewardsForRank(int rank) const {
    const std::vector<EventGoalDef>& tiers = parsedGoals();
    const auto narrowest =
        std::find_if(tiers.rbegin(), tiers.rend(), [rank](auto& tier) { return tier.amount >= rank; });
    return narrowest == tiers.rend() ? Rewards() : narrowest->rewards;
}

// ---- levels ----

std::optional<double> EventFakePvpDef::scoreAfter(const EventDef& event, const PlayedLevel& level) const {
    const LevelDef* played = BootstrapConfig::getLevelDictionary().find(level.id);
    const bool isOnTheMainMap = level.flow.empty() && played && played->source.empty();
    const Quest* quest = event.getQuest();
    const bool isTooEarly = level.flow.empty() && level.id < event.minLevel;  // never on an event's map
    if (isTooEarly || (mapLevelsOnly && level.flow != event.id && !isOnTheMainMap) || !quest ||
        !quest->requirement())
        return std::nullopt;
    return quest->requirement()->count();
}

void EventFakePvpDef::setScore(Progress& progress, double score) const {
    progress.pvpScore = score;
    for (const EventGoalDef& goal : scoreGoals)
        if (goal.amount <= score) progress.complete(goal.id);
}

bool EventFakePvpDef::onLevelWin(const EventDef& event, Progress& progress, const PlayedLevel& level) const {
    const std::optional<double> score = scoreAfter(event, level);
    if (!score) return true;
    if (addFakeScores) growFakeUsers(event, progress);
    progress.previousPvpScore = progress.pvpScore;
    setScore(progress, *score);
    return true;
}

bool EventFakePvpDef::onWinGrown(const EventDef& event, Progress& progress, const PlayedLevel& level) const {
    const std::optional<double> score = scoreAfter(event, level);
    if (score <= progress.pvpScore) return false;
    setScore(progress, *score);
    return true;
}

bool EventFakePvpDef::onLevelFail(const EventDef& event, Progress& progress, const PlayedLevel&) const {
    if (addFakeScores) growFakeUsers(event, progress);
    return addFakeScores;
}

void EventFakePvpDef::growFakeUsers(const EventDef& event, Progress& progress) const {
    rt::Random& random = rt::runtime().random();
    const QuestVO quest = QuestVO::from(questObject);
    const double now = EventClock::now();
    for (Value& rival : progress.pvpFakeUsers) {
        const auto isBoosted = [&] {
            return now < rival["display"]["data"]["boostEndTimes"][event.id].toDouble();
        };
        if (random.chance(boosterBotPurchaseChance) && !isBoosted())
            rival.set({"display", "data", "boostEndTimes", event.id}, now + quest.boosterBonusTimeAd);
        if (random.uniform() <= percentageToFake) continue;
        const double gain = minFakeScore + random.below(std::max(maxFakeScore, 0));
        rival.set("currentVal", rival["currentVal"].toDouble() + (isBoosted() ? boosted(gain, quest) : gain));
    }
}

// ---- the group ----

// `fresh` is the server's list of the group. Its order is kept, as it decides between equal scores. Players
// who are no longer in it are removed: they have left, or have a new id since they signed in. If the list is
// empty, all known players stay. Human rivals keep the name and portrait that they had at first.
Value EventFakePvpDef::addFakeUsers(Progress& progress, const Value& fresh,
                                    const std::string& playerId) const {
    Value group = Value::object();
    for (const auto& [id, user] : progress.pvpRealUsers)
        if (fresh.empty() && !user["isThisMe"].toBool()) group.set(id, user);
    for (const auto& [id, user] : fresh.members()) {
        Value record = user;
        const Value* earlier = id.find("BOT") == id.npos ? progress.pvpRealUsers.find(id) : nullptr;
        for (const char* given : {"name", "asset", "isNameMadeUp"})
            if (earlier && (*earlier)["display"][given].toBool())
                record.set({"display", given}, (*earlier)["display"][given]);
        group.set(id, record);
    }
    group.set(playerId, (fresh.has(playerId) ? Value(fresh[playerId]) : newcomer()).set("isThisMe", true));

    progress.pvpRealUsers.clear();
    const Value real = group;
    for (const auto& [id, user] : real.members()) {
        const std::string_view name = user["display"]["name"].text();
        if (name.empty() || name.starts_with("vantor"))
            group.set({id, "display", "name"}, freeName(group)).set({id, "display", "isNameMadeUp"}, true);
        if (name.starts_with("vantor") ||
            (!user["display"]["image"].toBool() && !user["display"]["asset"].toBool()))
            group.set({id, "display", "asset"}, DEFAULT_PORTRAIT);
        if (id != playerId) progress.pvpRealUsers[id] = group[id];  // without the player, whose id may change
    }

    for (std::size_t rival = 0; int(group.size()) < groupSize; ++rival) {
        if (rival == progress.pvpFakeUsers.size()) {
            const std::string portrait =
                std::string("profile_").append(std::to_string(rt::runtime().random().below(PORTRAITS) + 1));
            progress.pvpFakeUsers.push_back(newcomer().set(
                "display",
                Value::object({{"name", freeName(group)}, {"asset", portrait}, {"isNameMadeUp", true}})));
        }
        group.set(std::string("fake").append(std::to_string(real.size() + rival)),
                  progress.pvpFakeUsers[rival]);
    }
    return group;
}

GSUsers EventFakePvpDef::processUsers(const EventDef& event, const Value& usersById,
                                      const std::string& playerId) const {
    Progress progress = event.progress();
    Value group = addFakeUsers(progress, usersById, playerId);
    progress.save();
    if (progress.pvpScore > 0) group.set({playerId, "currentVal"}, progress.pvpScore);

    GSUsers ranked = GSUtils::readUsers(group, event.id);
    std::ranges::stable_sort(ranked, std::greater(), &GSUserInfo::currentVal);
    for (int rank = 0; GSUserInfo & member : ranked) {
        member.rank = rank++;
        member.isMe = member.id == playerId;
    }
    return ranked;
}

void EventFakePvpDef::calculateFinalRewards(const GSUsers& ranked) {
    const auto own = std::ranges::find_if(ranked, &GSUserInfo::isMe);
    if (finalRewards || own == ranked.end()) return;
    users = ranked;
    user = *own;
    if (own->score() != 0) finalRewards = getRewardsForRank(own->rank);
}

const rt::FieldList& EventFakePvpDef::fields() {
    using R = EventFakePvpDef;
    static const rt::FieldList list(Standings::fields(),
                                    {{"groupSize", &R::groupSize},
                                     {"showPvpLevel", &R::showPvpLevel},
                                     {"questObject", &R::questObject},
                                     {"collection", &R::collection},
                                     {"mapLevelsOnly", &R::mapLevelsOnly},
                                     {"goals", &R::goals},
                                     {"scoreGoals", &R::scoreGoals},
                                     {"addFakeScores", &R::addFakeScores},
                                     {"minFakeScore", &R::minFakeScore},
                                     {"maxFakeScore", &R::maxFakeScore},
                                     {"addFakeTimeScores", &R::addFakeTimeScores},
                                     {"minFakeTimeScore", &R::minFakeTimeScore},
                                     {"maxFakeTimeScore", &R::maxFakeTimeScore},
                                     {"fakeScoreTime", &R::fakeScoreTime},
                                     {"percentageToFake", &R::percentageToFake},
                                     {"boosterBotPurchaseChance", &R::boosterBotPurchaseChance}});
    return list;
}

}  // namespace game
