#include "features/quests/QuestLog.h"

#include "features/collections/CollectionsConfigVO.h"
#include "features/events/EventClock.h"
#include "features/events/EventDef.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "runtime/Runtime.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {
namespace {

using namespace QuestDifficulty;
using rt::Value;

constexpr rt::Milliseconds SHORTEST_SET = 3'600'000;
constexpr std::size_t MOST_VIEWED = 15;

// In each set, one quest should count only new levels (QuestVO::progression). Its place is random: the first
// one whose threshold is above a random number. If there is no such quest for that place, the next gets one.
constexpr double PROGRESSION_THRESHOLDS[QuestLog::QUESTS_IN_A_SET] = {0.33, 0.66, 1};

// When two saves are merged, the backend's set is kept, unless only this device's set has time left.
// Completed quests of the dropped set are still paid. But if they were complete before the saves diverged,
// the kept save has paid them already.
Value setThatGoesOn(const StateRecovery::Copies& copies) {
    const auto& [own, offered, common] = copies;
    const auto hasTime = [](const Value& log) { return log["quests_expiration"].toInt64() > rt::now(); };
    const bool ownGoesOn = hasTime(own) && !hasTime(offered);
    Value log = ownGoesOn ? own : offered;
    if (log.isNothing()) return own;
    for (const auto& [id, quest] : own["active_quests"].members())
        if (log["active_quests"].has(id))
            log.set({"active_quests", id}, StateRecovery::further(copies["active_quests"][id]));
    const Value& other = ownGoesOn ? offered : own;
    for (const char* list : {"active_quests", "past_quests"})
        for (const auto& [id, quest] : other[list].members())
            if (!log["active_quests"].has(id) && !common["active_quests"][id]["complete"].toBool())
                log.set({"past_quests", id}, quest);
    return log;
}

const StateRecovery::Rule QUESTS{"quests", setThatGoesOn};
const SavedMembers MEMBERS{
    "quests",
    {{"*", Take::ByRule},
     {"firstTimeQuestsWereActive", Take::ByRule, When::Due},  // in fact the time when the first set expires
     {"quests_expiration", Take::ByRule, When::Due}}};
const SavedMembers BY_FEATURES{"features.ExternalQuest", {{"quests", Take::Further}}};
const SavedMembers LESSONS{"features.Quest", {{"FTUEShown", Take::Further}}};
const DeviceMoments LATELY{"com.fernlight.match.quests.QuestLog", {{"lastOnlineTime", When::Done}}};

int rankOf(const rt::Ref<Quest>& quest) {
    return quest->difficulty() == DIFF_HARD ? 2 : quest->difficulty() == DIFF_MED;
}

}  // namespace

QuestLog::QuestLog(double questTimer, double extensionTime, IQuestManager& manager)
    : _manager(manager), _duration(std::max(Value(questTimer).toInt64(), SHORTEST_SET)),
      _extension(Value(extensionTime).toInt64()) {}

void QuestLog::build() {
    Object::build();
    on(bus(), NotificationType::QUEST_RESTART,
       [this](const Value& quest) { onQuestRestart(quest["id"].toString()); });
    _handle = Singleton::gs().persistence().registerObject(*this);
}

Quest* QuestLog::getQuestById(std::string_view id) const {
    const auto found = std::ranges::find(activeQuests, id, &Quest::id);
    return found == activeQuests.end() ? nullptr : found->get();
}

bool QuestLog::isFinished() const {
    return std::ranges::all_of(activeQuests,
                               [](const auto& quest) { return quest->isComplete() && quest->claimed; });
}

TrackedQuest QuestLog::tracked(const Quest& quest) const {
    return {quest.id(), quest.definition().quantity, quest.simpleProgressPercent(), questsStartTime()};
}

void QuestLog::onQuestRestart(std::string_view id) {
    Quest* quest = getQuestById(id);
    if (!quest) return;
    quest->restart(quest->definition());
    Singleton::user().updateQuests();
}

// ---- a new set ----

void QuestLog::fillActiveQuests() {
    _manager.removeAllQuests();
    takeSet(activeQuests.empty() ? firstSet() : drawSet(activeQuests));
    if (viewedQuests.size() > MOST_VIEWED) viewedQuests.clear();
    for (const rt::Ref<Quest>& quest : activeQuests) {
        quest->rollForReward();  // now, because the quest can pay even if the player never looks at it
        Singleton::trackingManager().questStart(tracked(*quest));
    }
    Singleton::user().updateQuests();
}

// The easy quest is already complete, as a welcome gift.
Quests QuestLog::firstSet() {
    Quests set;
    for (const QuestVO& def : _manager.getQuestsDef()) {
        if (!def.ftue) continue;
        set.push_back(rt::make<Quest>(def));
        viewedQuests.push_back(def.id);
        if (def.difficulty == DIFF_EASY) set.back()->forceComplete();
    }
    return set;
}

Quests QuestLog::drawSet(const Quests& previous) {
    const bool followsASet = previous.size() == QUESTS_IN_A_SET;
    if (followsASet && std::ranges::all_of(previous, &Quest::isComplete)) {
        if (_mediumFails < _manager.getCollectionsConfig()->medium_fail_limit) _hardFails = 0;
        _mediumFails = 0;
    }

    const double cast = rt::runtime().random().uniform();
    bool lacksProgression = !Singleton::user().isUserAtEOC();
    Quests set;
    for (std::size_t place = 0; place < QUESTS_IN_A_SET; ++place) {
        const Quest* old = followsASet ? previous[place].get() : nullptr;
        rt::Ref<Quest> quest =
            drawFor(place, {old, viewedQuests, lacksProgression && cast < PROGRESSION_THRESHOLDS[place]});
        if (old) countFailure(*old);
        if (!quest) continue;
        if (quest->progression()) lacksProgression = false;
        viewedQuests.push_back(quest->id());
        set.push_back(std::move(quest));
    }
    return set;
}

rt::Ref<Quest> QuestLog::drawFor(std::size_t place, const IQuestManager::Slot& slot) {
    const auto config = _manager.getCollectionsConfig();
    const bool hardIsTooHard = slot.previous && _hardFails >= config->hard_fail_limit;
    const bool mediumIsTooHard = slot.previous && _mediumFails >= config->medium_fail_limit;
    if (place == 2 && !hardIsTooHard) return _manager.getNewHardQuest(slot);
    if (place >= 1 && !mediumIsTooHard) return _manager.getNewMediumQuest(slot);
    return _manager.getNewEasyQuest(slot);
}

void QuestLog::countFailure(const Quest& previous) {
    if (previous.isComplete()) return;
    if (previous.difficulty() == DIFF_MED && _hardFails >= _manager.getCollectionsConfig()->hard_fail_limit)
        ++_mediumFails;
    if (previous.difficulty() == DIFF_HARD) ++_hardFails;
}

void QuestLog::takeSet(Quests set) {
    std::ranges::stable_sort(set, {}, rankOf);
    activeQuests = std::move(set);
    _manager.addQuests(activeQuests);
}

// ---- the time left ----

// When a set expires, the next one starts, even if the player is away. So with sets of 24 hours, a player who
// comes back 30 hours later has 18 hours left. The player's very first set gets the full time.
rt::Milliseconds QuestLog::startQuestTimer() {
    const bool setsWentBy = _lastOnlineTime != 0 && _expiration.value_or(-1) >= 0;
    const rt::Milliseconds awaySince = setsWentBy ? std::max(_lastOnlineTime, *_expiration) : rt::now();
    const rt::Milliseconds elapsed = std::max<rt::Milliseconds>(rt::now() - awaySince, 0) % _duration;
    if (_lastOnlineTime) setLastOnlineTime(0);
    rt::Milliseconds left = _duration - elapsed;
    if (left < _extension && _extension < _duration) left += _duration;  // too short to complete the set
    _expiration = rt::now() + left;
    Singleton::user().updateQuests();
    return *_expiration;
}

// Adds a whole day, so that sets always change at the same hour.
void QuestLog::leaveTimeForASet() {
    if (!_expiration || *_expiration - rt::now() >= _extension || _extension >= _duration) return;
    *_expiration += _duration;
    leavePastPeriod();
}

void QuestLog::leavePastPeriod() {
    if (!_expiration || _firstSetTime + _duration > *_expiration) return;
    _firstSetTime = *_expiration;
    _setsThisPeriod = 0;
}

void QuestLog::updateQuestPerDay() {
    leavePastPeriod();
    ++_setsThisPeriod;
    Singleton::user().updateQuests();
}

// Uses EventClock, because a win may be counted some time after it happened.
bool QuestLog::isLogExpired() const {
    return _expiration && double(*_expiration) < EventClock::now();
}

void QuestLog::setLastOnlineTime(rt::Milliseconds time) {
    _lastOnlineTime = time;
    _handle.persist();
}

rt::Milliseconds QuestLog::getQuestTimerExtensionFromAd() const {
    return Singleton::adVideoManager().getAdPropertyConfig(EXTENSION_ZONE, "extensionTimer").toInt64();
}

void QuestLog::extendBy(rt::Milliseconds time) {
    _expiration = std::max(_expiration.value_or(0), rt::now() + time);
    Singleton::user().updateQuests();
}

// ---- the save ----

void QuestLog::wipeAllQuestProgress() {
    _manager.removeAllQuests();
    activeQuests.clear();
    viewedQuests.clear();
    _expiration = -1;
}

void QuestLog::fromJSONObject(const Value& log) {
    if (!log.isObject()) return;
    const Value& expiration = log["quests_expiration"];
    _expiration = expiration.isNumber() ? std::optional(expiration.toInt64()) : std::nullopt;
    _hardFails = log["hardFails"].toInt();
    _mediumFails = log["mediumFails"].toInt();
    _setsThisPeriod = log["currentQuestsViewedPerExpirationTime"].toInt();
    _firstSetTime = log["firstTimeQuestsWereActive"].toInt64();

    viewedQuests.clear();
    for (const auto& [id, viewed] : log["viewed_quests"].members())
        if (viewed.toBool()) viewedQuests.push_back(id);

    Quests set;
    _pastQuests = Value::object();
    const auto restored = [this](const std::string& id, const Value& record) -> rt::Ref<Quest> {
        const QuestVO* def = _manager.getQuestDef(id);
        if (!def) return nullptr;
        auto quest = rt::make<Quest>(*def);
        quest->loadFromSave(record);
        return quest;
    };
    const auto keepIfDue = [this](const std::string& id, const Value& record, const Quest* quest) {
        if (quest ? quest->isClaimable() : record["complete"].toBool() && !record["claimed"].toBool())
            _pastQuests.set(id, record);
    };
    for (const auto& [id, record] : log["active_quests"].members()) {
        const auto quest = restored(id, record);
        if (quest && (quest->definition().active || quest->isComplete()))
            set.push_back(quest);
        else
            keepIfDue(id, record, quest.get());
    }
    for (const auto& [id, record] : log["past_quests"].members())
        keepIfDue(id, record, restored(id, record).get());
    _manager.removeAllQuests();
    takeSet(std::move(set));
}

Rewards QuestLog::takePastPrizes() {
    Rewards due;
    for (const auto& [id, record] : _pastQuests.members())
        std::ranges::move(rt::readRecord<Rewards>(record["rewards"]), std::back_inserter(due));
    _pastQuests = Value::object();
    return due;
}

Value QuestLog::toJSONObject() const {
    Value active = Value::object(), viewed = Value::object();
    for (const rt::Ref<Quest>& quest : activeQuests) active.set(quest->id(), quest->saveData());
    for (const std::string& id : viewedQuests) viewed.set(id, true);
    Value log = Value::object({{"quests_expiration", _expiration ? Value(*_expiration) : nullptr},
                               {"hardFails", _hardFails},
                               {"mediumFails", _mediumFails},
                               {"active_quests", active},
                               {"viewed_quests", viewed},
                               {"currentQuestsViewedPerExpirationTime", _setsThisPeriod},
                               {"firstTimeQuestsWereActive", _firstSetTime}});
    if (!_pastQuests.empty()) log.set("past_quests", _pastQuests);
    return log;
}

void QuestLog::recover(std::string_view, int, const Value& record) {
    _lastOnlineTime = record["lastOnlineTime"].toInt64();
}

Value QuestLog::persist(std::string_view) {
    return Value::object({{"lastOnlineTime", _lastOnlineTime}});
}

}  // namespace game
