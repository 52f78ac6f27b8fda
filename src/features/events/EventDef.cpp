#include "features/events/EventDef.h"

#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {

namespace {

bool changesAField(const rt::Value& value) {
    return value.isArray() ? !value.empty() : value.isObject() || value.toBool();
}

bool isOneOf(std::string_view type, std::initializer_list<std::string_view> types) {
    return std::ranges::count(types, type) > 0;
}

const EventGoalDef* findGoal(const std::vector<EventGoalDef>& goals, std::string_view id) {
    const auto found = std::ranges::find(goals, id, &EventGoalDef::id);
    return found == goals.end() ? nullptr : &*found;
}

}  // namespace

EventDef EventDef::from(const rt::Value& entry) {
    EventDef event;
    event.fromJSONObject(entry);
    return event;
}

void EventDef::fromJSONObject(const rt::Value& entry) {
    rt::Value accepted = rt::Value::object();
    for (const auto& [key, value] : entry.members())
        if (changesAField(value)) accepted.set(key, value);
    fields().read(accepted, this);
    isRepeatable = entry.has("stopRepeat");
    if (!(intervalTime >= 1)) intervalTime = endTime - startTime;

    if (minimap) replaceLockedUnlimitedBoosters(minimap->goals);
    if (winstreak) replaceLockedUnlimitedBoosters(winstreak->goals);
    if (fakePvp) replaceLockedUnlimitedBoosters(fakePvp->scoreGoals);
}

// ---- goals ----

const std::vector<EventGoalDef>& EventDef::getGoals() const {
    static const std::vector<EventGoalDef> NONE;
    if (minimap) return minimap->goals;
    if (winstreak) return winstreak->goals;
    if (login) return login->goals;
    if (pvp) return pvp->milestoneRewards;
    if (leaderboard) return leaderboard->milestoneRewards;
    if (fakePvp) return fakePvp->scoreGoals;
    if (eoc) return eoc->goals;
    return territory ? territory->goals : NONE;
}

const EventGoalDef* EventDef::getGoal(std::string_view goalId) const {
    return findGoal(getGoals(), goalId);
}

const std::vector<RewardDef>* EventDef::getRewardDefs(std::string_view goalId) const {
    const EventGoalDef* goal = minimap     ? findGoal(minimap->goals, goalId)
                               : login     ? findGoal(login->goals, goalId)
                               : fakePvp   ? findGoal(fakePvp->scoreGoals, goalId)
                               : territory ? findGoal(territory->goals, goalId)
                                           : nullptr;
    return goal ? &goal->rewards : nullptr;
}

bool EventDef::goalConditionMet(const EventGoalDef& goal) const {
    if (std::ranges::none_of(getGoals(), [&goal](const EventGoalDef& own) { return &own == &goal; }))
        return false;
    const UserEventProgressVO made = progress();
    if (type == "WSE") return made.currentProgress >= goal.amount && !made.completedGoals.empty();
    if (isOneOf(type, {"CPE", "LTM"})) return made.hasCompleted(goal.id) && !made.hasClaimed(goal.id);
    return isOneOf(type, {"DRO", "EOC"}) && !made.hasClaimed(goal.id);
}

bool EventDef::rewardConditionMet(const RewardDef& reward) const {
    if (type == "WSE") return reward.type != "pregame_booster";
    return isOneOf(type, {"CPE", "LTM", "COE", "PVP", "TVT", "EOC", "DRO", "FIR", "HRE"});
}

bool EventDef::hasUnclaimedRewards() const {
    const UserEventProgressVO made = progress();
    return made.completedGoals.size() > made.claimedGoals.size();
}

// ---- popups, levels and quests ----

std::optional<EventPopupDef> EventDef::getPopup(std::string_view key) const {
    return rt::readRecord<std::optional<EventPopupDef>>(popups[key]);
}

std::string EventDef::getClass(std::string_view key) const {
    return popups[key]["class"].toString();
}

bool EventDef::isLevelValid(int /*levelId*/, std::string_view /*currentFlow*/) const {
    return minLevel <= Singleton::user().unlockedLevelId();
}

bool EventDef::isHardNode(int levelId) const {
    const int position = progress().eventModPosition;
    return position >= 0 && position < std::ssize(getGoals()) &&
           getGoals()[std::size_t(position)].level == levelId;
}

const rt::Value& EventDef::getQuestObject() const {
    static const rt::Value NONE{};
    if (fakePvp && fakePvp->quest.isObject()) return fakePvp->quest;
    if (collection && collection->quest.isObject()) return collection->quest;
    return secondaryCollection ? secondaryCollection->quest : NONE;
}

const rt::FieldList& EventPopupDef::fields() {
    using R = EventPopupDef;
    static const rt::FieldList list{{"id", &R::id},
                                    {"layout", &R::layout},
                                    {"hard_event_layout", &R::hard_event_layout},
                                    {"hard_layout", &R::hard_layout},
                                    {"nonevent_layout", &R::nonevent_layout},
                                    {"compositeImageLayout", &R::compositeImageLayout},
                                    {"backgroundImage", &R::backgroundImage},
                                    {"image", &R::image},
                                    {"images", &R::images},
                                    {"texts", &R::texts},
                                    {"bannerText", &R::bannerText},
                                    {"message", &R::message},
                                    {"message2", &R::message2},
                                    {"message3", &R::message3},
                                    {"buttonKey", &R::buttonKey}};
    return list;
}

const rt::FieldList& EventDef::Team::fields() {
    using R = EventDef::Team;
    static const rt::FieldList list{{"icon", &R::icon},
                                    {"color", &R::color},
                                    {"preGame", &R::preGame},
                                    {"winGame", &R::winGame},
                                    {"teamHook", &R::teamHook}};
    return list;
}

const rt::FieldList& EventDef::fields() {
    using R = EventDef;
    static const rt::FieldList list{{"id", &R::id},
                                    {"defaultConfigId", &R::defaultConfigId},
                                    {"type", &R::type},
                                    {"subtype", &R::subtype},
                                    {"priority", &R::priority},
                                    {"enabled", &R::enabled},
                                    {"expired", &R::expired},
                                    {"expirable", &R::expirable},
                                    {"startTime", &R::startTime},
                                    {"endTime", &R::endTime},
                                    {"cooldownTime", &R::cooldownTime},
                                    {"intervalTime", &R::intervalTime},
                                    {"minLevel", &R::minLevel},
                                    {"maxLevel", &R::maxLevel},
                                    {"minVersion", &R::minVersion},
                                    {"title", &R::title},
                                    {"badgeImage", &R::badgeImage},
                                    {"noticeImageLg", &R::noticeImageLg},
                                    {"backgroundImage", &R::backgroundImage},
                                    {"playIcon", &R::playIcon},
                                    {"timerImage", &R::timerImage},
                                    {"dayText", &R::dayText},
                                    {"startVignette", &R::startVignette},
                                    {"midVignette", &R::midVignette},
                                    {"endVignette", &R::endVignette},
                                    {"countsWinstreak", &R::countsWinstreak},
                                    {"truckArmature", &R::truckArmature},
                                    {"dynamicTuning", &R::dynamicTuning},
                                    {"DTE", &R::DTE},
                                    {"forComposite", &R::forComposite},
                                    {"questBoostEnabled", &R::questBoostEnabled},
                                    {"achievementRewardsIds", &R::achievementRewardsIds},
                                    {"assetsToCheck", &R::assetsToCheck},
                                    {"particlesAssets", &R::particlesAssets},
                                    {"popups", &R::popups},
                                    {"dlcPackageName", &R::dlcPackageName},
                                    {"armaturePackage", &R::armaturePackage},
                                    {"levelFiles", &R::levelFiles},
                                    {"groups", &R::groups},
                                    {"abTest", &R::abTest},
                                    {"levelsValidation", &R::levelsValidation},
                                    {"minimap", &R::minimap},
                                    {"winstreak", &R::winstreak},
                                    {"territory", &R::territory},
                                    {"fakePvp", &R::fakePvp},
                                    {"login", &R::login},
                                    {"mysterybox", &R::mysterybox},
                                    {"eoc", &R::eoc},
                                    {"pointCollector", &R::pointCollector},
                                    {"composite", &R::composite},
                                    {"pvp", &R::pvp},
                                    {"tvt", &R::tvt},
                                    {"collection", &R::collection},
                                    {"secondaryCollection", &R::secondaryCollection},
                                    {"leaderboard", &R::leaderboard},
                                    {"roundsModule", &R::roundsModule},
                                    {"preEvent", &R::preEvent}};
    return list;
}

}  // namespace game
