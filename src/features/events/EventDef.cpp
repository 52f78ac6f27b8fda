#include "features/events/EventDef.h"

#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/quests/GenericQuestManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

using namespace EventTypes;

namespace {

bool changesAField(const rt::Value& value) {
    return value.isArray() ? !value.empty() : value.isObject() || value.toBool();
}

const EventGoalDef* findGoal(const std::vector<EventGoalDef>& goals, std::string_view id) {
    const auto found = std::ranges::find(goals, id, &EventGoalDef::id);
    return found == goals.end() ? nullptr : &*found;
}

void introduceModules(EventDef& event) {
    if (event.collection) event.collection->belongTo(event.id);
    if (event.secondaryCollection) event.secondaryCollection->belongTo(event.id + "_2");
    if (event.preEvent && event.preEvent->repeatEndTimeOffset != 0)
        event.preEvent->endTime = event.startTime + event.preEvent->repeatEndTimeOffset;
    if (event.roundsModule) event.roundsModule->belongTo(event);
    if (event.versus()) event.versus()->belongTo(event);
    if (event.leaderboard) event.leaderboard->belongTo(event);
    if (event.fakePvp) event.fakePvp->belongTo(event);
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
    if (minimap) minimap->setGoals(*this);
    if (winstreak) replaceLockedUnlimitedBoosters(winstreak->goals);
    introduceModules(*this);
    if (roundsModule && roundsModule->currentRound() == -1) {
        roundsModule->updateRound(EventClock::now());
        roundsModule->updatePreviousRound();
    }
}

void EventDef::parseEventModule(std::string_view key, const rt::Value& fromTheServer) {
    using namespace EventModuleTypes;
    const auto readAgain = [&](Key itsKey, auto& module, std::string_view wholeUnder = {}) {
        if (key != itsKey || !module) return;
        rt::Value data = fromTheServer[key];
        if (!wholeUnder.empty()) data.set(wholeUnder, fromTheServer);
        rt::fromValue(data, *module);
    };
    readAgain(PVP_MODULE, pvp, "_event");
    readAgain(TVT_MODULE, tvt, "_event");
    readAgain(LEADERBOARD_MODULE, leaderboard, "_leaderboard");
    readAgain(COLLECTION_MODULE, collection);
    readAgain(SECONDARY_COLLECTION_MODULE, secondaryCollection);
    readAgain(ROUND_MODULE, roundsModule);
    introduceModules(*this);
}

void EventDef::replaceBy(EventDef newer) {
    newer.expired |= expired;
    if (pointCollector && newer.pointCollector) newer.pointCollector->takePotOf(*pointCollector);
    if (preEvent && newer.preEvent) newer.preEvent->inited = preEvent->inited;
    *this = std::move(newer);
}

const EventKind& EventDef::kind() const {
    return EventKind::of(type);
}

std::vector<const EventModule*> EventDef::modules() const {
    std::vector<const EventModule*> all;
    const auto add = [&all]<class Record>(const std::optional<Record>& module) {
        if constexpr (std::derived_from<Record, EventModule>)
            if (module) all.push_back(&*module);
    };
    if (!winstreak) add(minimap);
    const auto addAll = [&add](const auto&... module) { (add(module), ...); };
    addAll(winstreak, territory, fakePvp, eoc, pointCollector, composite, login, mysterybox, pvp, tvt,
           collection, leaderboard, secondaryCollection, roundsModule);
    return all;
}

// ---- goals ----

const std::vector<EventGoalDef>& EventDef::getGoals() const {
    static const std::vector<EventGoalDef> NONE;
    if (minimap) return minimap->parsedGoals();
    if (winstreak) return winstreak->goals;
    if (login) return login->goals;
    if (standings()) return standings()->milestoneRewards();
    if (eoc) return eoc->goals;
    return territory ? territory->parsedGoals(*this) : NONE;
}

const EventGoalDef* EventDef::getGoal(std::string_view goalId) const {
    return findGoal(getGoals(), goalId);
}

bool EventDef::goalConditionMet(const EventGoalDef& goal, const UserEventProgressVO& made) const {
    if (made.hasClaimed(goal.id)) return false;
    if (kind().stake == EventKind::Streak)
        return made.currentProgress >= goal.amount && !made.completedGoals.empty();
    return made.hasCompleted(goal.id);
}

bool EventDef::rewardConditionMet(const RewardDef& reward) const {
    if (kind().stake == EventKind::Streak) return reward.type != "pregame_booster";
    return isOneOf(type, {EVENT_TYPE_COLLECT_POINTS, EVENT_TYPE_LIMITED_TIME_MINIMAP, EVENT_TYPE_COLLECTION,
                          EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_TYPE_TEAM_VS_TEAM, EVENT_TYPE_EOC,
                          EVENT_TYPE_DIZZY_OFF, EVENT_TYPE_LEADERBOARD_FIRST, EVENT_TYPE_HIGH_ROLLERS});
}

bool EventDef::hasUnclaimedRewards() const {
    const UserEventProgressVO made = progress();
    return made.completedGoals.size() > made.claimedGoals.size();
}

bool EventDef::tookPart() const {
    const UserEventProgressVO made = progress();
    if (leaderboard) return made.collectionScore != 0 || made.currentProgress != 0;
    return versus() ? made.getScoreForEvent(type) != 0 : fakePvp && made.pvpScore > 1;
}

// ---- popups, levels and quests ----

std::optional<EventPopupDef> EventDef::getPopup(std::string_view key) const {
    return rt::readRecord<std::optional<EventPopupDef>>(popups[key]);
}

std::string EventDef::layoutOf(std::string_view popupKey, std::string_view otherwise) const {
    const std::string_view own = popups[popupKey]["layout"].text();
    return std::string(own.empty() ? otherwise : own);
}

std::string EventDef::getClass(std::string_view key, std::string_view prefix) const {
    const std::string name = std::string(prefix).append(popups[key]["class"].text());
    return name.starts_with(DEFAULT_PATH) ? name.substr(name.rfind('.') + 1) : std::string();
}

bool EventDef::hasItsNotice() const {
    return Singleton::assetManager().hasTexture(noticeImageLg);
}

bool EventDef::isHardNode(int levelId) const {
    const int position = progress().eventModPosition;
    return position >= 0 && position < std::ssize(getGoals()) &&
           getGoals()[std::size_t(position)].level == levelId;
}

EventList EventDef::subEvents() const {
    EventList parts;
    if (!composite) return parts;
    for (const auto& part : composite->events) parts.emplace_back(*part);
    return parts;
}

const Standings* EventDef::standings() const {
    if (pvp) return &*pvp;
    if (leaderboard) return &*leaderboard;
    if (tvt) return &*tvt;
    return fakePvp ? &*fakePvp : nullptr;
}

const rt::Value& EventDef::getQuestObject() const {
    static const rt::Value NONE{};
    if (fakePvp && fakePvp->questObject.isObject()) return fakePvp->questObject;
    if (collection && collection->questObject.isObject()) return collection->questObject;
    return secondaryCollection ? secondaryCollection->questObject : NONE;
}

Quest* EventDef::getQuest() const {
    return Singleton::questManager().getEventQuest(id);
}

Quest* EventDef::getSecondaryQuest() const {
    return Singleton::questManager().getEventQuest(id + "_2");
}

bool EventDef::hasBoostEnded() const {
    const Quest* quest = questBoostEnabled ? getQuest() : nullptr;
    return quest && quest->boostEndTime() != 0 && double(quest->boostEndTime()) <= EventClock::now();
}

// ---- reading ----

const rt::FieldList& EventPopupDef::fields() {
    using R = EventPopupDef;
    static const rt::FieldList list{{"id", &R::id},
                                    {"layout", &R::layout},
                                    {"layout_1", &R::layout_1},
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
