#include "features/quests/GenericQuestManager.h"

#include "data/Log.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/rewards/PendingRewardPopup.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/store/AbstractStoreObject.h"
#include "services/bus/QuestNotifications.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/worlds/UserUtil.h"

#include <algorithm>

namespace game {
namespace {

using namespace QuestDifficulty;
using namespace RequirementType;
using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Quests");

constexpr std::pair<Word, Word> ICONS_OF_TYPES[] = {{QST_TYPE_3_STAR_FINISH, "qst_icon_three_star_finish"},
                                                    {QST_TYPE_WORLD, "qst_icon_world"},
                                                    {QST_TYPE_SCORE, "qst_icon_collectPoints"},
                                                    {QST_TYPE_WIN_STREAK, "qst_icon_winstreak"},
                                                    {QST_TYPE_AD, "icon_adsense_small"}};

// Returns an empty text if the quest can be played and paid.
std::string faultOf(const QuestVO& def, const Value& tables) {
    if (def.id.empty()) return "it has no id";
    if (!RequirementFactory::createRequirement(def))
        return def.quest_type == QST_TYPE_WORLD ? "there is no world " + std::to_string(def.episode_num)
                                                : "there is no quest type \"" + def.quest_type + '"';
    if (!tables.has(def.loot_id)) return "there is no loot table \"" + def.loot_id + '"';
    return {};
}

}  // namespace

void User::updateQuests() {
    set(QUESTS, Singleton::questManager().questLog().toJSONObject());
    bus().send(NotificationType::QUESTS_UPDATED);
}

// ---- start-up ----

void GenericQuestManager::injectDependencies(ServicesManager&) {
    listenForProgress();
    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { onStateRecovered(); });
    on(bus(), NotificationType::MAP_READY, [this] { payPastQuests(); });

    const auto config = getCollectionsConfig();
    _questsOrdered = config->quests_ordered;
    _questExtensionObjectDef = config->quest_extension_store_object;
    _questLog = rt::make<QuestLog>(config->questTimer, config->quest_extend_time, *this);
    readDefinitions();
    restore();
    restoreEventQuests();
}

void GenericQuestManager::readDefinitions() {
    const auto config = getQuestConfig();
    // Reads the raw document: the loot tables cannot be parsed before the store has its catalogue.
    const Value tables = BootstrapConfig::getConfig(ConfigsNames::LOOT_CONFIG)[lootSection()];
    for (const auto& [key, row] : config->definitions.members()) {
        const QuestVO def = row.isObject() ? QuestVO::from(row) : QuestVO();
        if (const std::string fault = faultOf(def, tables); !fault.empty()) {
            LOG.warn("The quest \"%s\" is dropped: %s", key.c_str(), fault.c_str());
            continue;
        }
        _questsDefs.push_back(def);
        if (!def.active) continue;
        if (def.difficulty == DIFF_EASY) setQuestForList(_easy, def);
        if (def.difficulty == DIFF_MED) setQuestForList(_medium, def);
        if (def.difficulty == DIFF_HARD) setQuestForList(_hard, def);
    }
}

void GenericQuestManager::restore() {
    try {
        _questLog->fromJSONObject(Singleton::user().quests());
    } catch (const std::exception& error) {
        Singleton::crashUploader().uploadErrorException(error.what());
    }
}

void GenericQuestManager::payPastQuests() {
    const Rewards due = _questLog->takePastPrizes();
    if (due.empty()) return;
    Singleton::gs().saveSoon();
    Singleton::user().updateQuests();
    UnseenPrizes::add({std::string(PendingRewardPopup::PRIZE), "quests_title", "",
                       Singleton::rewardGeneralSystem().claimRewards(due, Rewarder::SRC_QUEST)});
}

void GenericQuestManager::onStateRecovered() {
    restore();
    payPastQuests();
    for (const auto& [id, quest] : QuestTable(_eventQuests)) {
        const QuestVO def = quest->definition();
        removeEventQuest(id);
        addEventQuest(id, def);
    }
}

// ---- definitions ----

const QuestVO* GenericQuestManager::getQuestDef(Text id) const {
    const auto found = std::ranges::find(_questsDefs, id, &QuestVO::id);
    return found == _questsDefs.end() ? nullptr : &*found;
}

void GenericQuestManager::setQuestForList(QuestList& list, const QuestVO& def) {
    (def.progression ? list.progression : def.eoc ? list.eoc : list.none).push_back(def);
}

Config<CollectionsConfigVO> GenericQuestManager::getCollectionsConfig() const {
    return CollectionsConfigVO::get();
}

std::string GenericQuestManager::getIconTexture(const QuestVO& def) {
    for (const auto& [type, icon] : ICONS_OF_TYPES)
        if (def.quest_type == type) return std::string(icon);
    return "qst_icon_" + def.target;
}

// ---- the timed quests ----

Quest* GenericQuestManager::getActiveQuest(Text id) const {
    const auto found = std::ranges::find(_activeQuests, id, &Quest::id);
    return found == _activeQuests.end() ? nullptr : found->get();
}

bool GenericQuestManager::hasUnclaimedQuest() const {
    return std::ranges::any_of(_activeQuests, &Quest::isClaimable);
}

Rewards GenericQuestManager::claimQuest(Quest& quest) {
    if (!quest.isClaimable()) return {};
    Singleton::gs().saveSoon();  // `claimed` and the prizes must reach the disk together
    quest.rollForReward();
    quest.claimed = true;
    Singleton::user().setQuestFTUEShown(true);  // or the tutorial would ask for this claim again
    Rewards granted = Singleton::rewardGeneralSystem().claimRewards(quest.rewards(), Rewarder::SRC_QUEST);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    Singleton::user().updateQuests();
    return granted;
}

AbstractStoreObject GenericQuestManager::getNewExtensionStoreObject() const {
    return rt::readRecord<AbstractStoreObject>(_questExtensionObjectDef);
}

void GenericQuestManager::addQuest(Quest& quest) {
    if (!std::ranges::count(_activeQuests, &quest, &rt::Ref<Quest>::get)) _activeQuests.emplace_back(&quest);
}

void GenericQuestManager::addQuests(const Quests& quests) {
    for (const rt::Ref<Quest>& quest : quests) addQuest(*quest);
}

void GenericQuestManager::removeQuest(const Quest& quest) {
    std::erase_if(_activeQuests, [&](const rt::Ref<Quest>& active) { return active.get() == &quest; });
}

void GenericQuestManager::removeAllQuests() {
    _activeQuests.clear();
    _tempActiveQuests.clear();
}

// ---- drawing ----

rt::Ref<Quest> GenericQuestManager::getNewQuest(const Difficulty& lists, const Slot& slot) {
    const bool isAtTheEnd = Singleton::user().isUserAtEOC();
    std::optional<QuestVO> def;
    if (const QuestVO* followUp = followUpOf(slot.previous)) def = *followUp;
    if (!def && slot.needsProgressionQuest && !isAtTheEnd && !lists.progression.empty())
        def = nextUnlockedQuest(lists.progression, lists, slot);
    if (!def && isAtTheEnd && !lists.eoc.empty()) def = nextUnlockedQuest(lists.eoc, lists, slot);
    if (!def) def = nextUnlockedQuest(lists.none, lists, slot);
    if (!def) return nullptr;
    _tempActiveQuests.push_back(*def);
    return rt::make<Quest>(*def);
}

const QuestVO* GenericQuestManager::followUpOf(const Quest* previous) const {
    if (!previous || !previous->isComplete()) return nullptr;
    const std::string& id = previous->definition().postreq_id;
    const QuestVO* def = Value(id).toInt() > 0 ? getQuestDef(id) : nullptr;
    return def && !isInTheSet(*def) ? def : nullptr;
}

bool GenericQuestManager::isEligible(const QuestVO& def, const Slot& slot) const {
    const int unlocked = Singleton::user().unlockedLevelId();
    if (!def.active || def.ftue || def.min_level > unlocked || isInTheSet(def)) return false;
    if (def.episode_num > 0 && def.episode_num != UserUtil::getEpisodeNum(unlocked)) return false;
    return def.eoc || !std::ranges::count(slot.viewed, def.id);
}

bool GenericQuestManager::isInTheSet(const QuestVO& def) const {
    return std::ranges::count(_tempActiveQuests, def.id, &QuestVO::id) > 0;
}

// ---- the quests of events and of the story ----

Quests GenericQuestManager::getEventQuests() const {
    Quests quests;
    for (const auto& [id, quest] : _eventQuests) quests.push_back(quest);
    return quests;
}

void GenericQuestManager::removeEventQuest(Text eventId) {
    const std::string id(eventId);  // `eventId` may point into an object that is erased below
    _eventQuests.erase(id);
    std::erase_if(_questsDefs, [&](const QuestVO& def) { return def.id == id; });
}

Quest* GenericQuestManager::getBoostableQuest(Text id) const {
    Quest* timed = getActiveQuest(id);
    return timed ? timed : getEventQuest(id);
}

void GenericQuestManager::addExternalQuest(rt::Ref<Quest> quest, Restore restore) {
    const std::string id = quest->id();
    if (_externalQuests.contains(id)) return;
    const Value saved = Singleton::user().getExternalQuestsSave()[id];
    if (restore == Restore::Yes && saved.isObject()) quest->loadFromSave(saved);
    _externalQuests[id] = std::move(quest);
}

void GenericQuestManager::resetExternalQuestSave(const QuestVO& def) {
    if (Value saved = Singleton::user().getExternalQuestsSave(); saved.remove(def.id))
        Singleton::user().saveExternalQuests(saved);
    if (Quest* quest = getExternalQuest(def.id)) quest->restart(def);
}

Value GenericQuestManager::saveDataOf(const QuestTable& quests) {
    Value records = Value::object();
    for (const auto& [id, quest] : quests) records.set(id, quest->saveData());
    return records;
}

}  // namespace game
