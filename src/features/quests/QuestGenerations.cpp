#include "features/quests/QuestGenerations.h"

#include "data/MathUtil.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/heist/HeistManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/PendingRewardPopup.h"
#include "features/rewards/Rewarder.h"
#include "features/rewards/UnseenPrizes.h"
#include "runtime/Runtime.h"
#include "services/ScreenID.h"
#include "services/device/CrashUploader.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"

#include <algorithm>

namespace game {
namespace {

const ServiceClass<QuestsManager> FIRST_GENERATION;
const ServiceClass<QuestManagerV2> SECOND_GENERATION;

rt::Random& chance() {
    return rt::runtime().random();
}

// False for a video quest if there is no video, and for a heist quest if the player has no free heist.
bool canBePlayed(const QuestVO& def) {
    if (def.quest_type == RequirementType::QST_TYPE_AD)
        return Singleton::adVideoManager().canShowAd(QuestManagerV2::VIDEO_ZONE);
    return def.quest_type != RequirementType::QST_TYPE_HEIST ||
           Singleton::heistManager().isFreeEquipmentAvailable();
}

}  // namespace

GenericQuestManager& Singleton::questManager() {
    const ServicesManager& services = servicesManager();
    if (services.hasService<QuestManagerV2>()) return service<QuestManagerV2>();
    if (services.hasService<QuestsManager>() || !CollectionsConfigVO::get()->questV2)
        return service<QuestsManager>();
    return service<QuestManagerV2>();
}

// ---- the first generation ----

Config<rt::OrderedMap<LootTable>> QuestsManager::lootConfigDefinition() const {
    const auto loot = LootConfigVO::get();
    return {loot, &loot->definitions};
}

void QuestsManager::resetAllQuests() {
    questLog().fillActiveQuests();
    questLog().startQuestTimer();
}

std::optional<QuestVO> QuestsManager::nextUnlockedQuest(const std::vector<QuestVO>& list, const Difficulty&,
                                                        const Slot& slot) {
    const auto suitsThePlayer = [&](const QuestVO& def) {
        const auto rate = def.completionRate(),
                   before = slot.previous ? slot.previous->comprate() : std::nullopt;
        return rate && before && (slot.previous->isComplete() ? *rate < *before : *rate > *before);
    };
    std::vector<QuestVO> suitable;
    std::ranges::copy_if(list, std::back_inserter(suitable), suitsThePlayer);

    for (std::vector<QuestVO> candidates : {suitable, list, _easy.none}) {
        chance().shuffle(candidates);
        for (const QuestVO& def : candidates)
            if (isEligible(def, slot)) return def;
    }
    Singleton::crashUploader().uploadErrorCustomText(
        "QuestsManager.nextUnlockedQuest def is null somehow...");
    return std::nullopt;
}

// ---- the second generation ----

Config<rt::OrderedMap<LootTable>> QuestManagerV2::lootConfigDefinition() const {
    const auto loot = LootConfigVO::get();
    return {loot, &loot->questsV2};
}

std::optional<QuestVO> QuestManagerV2::nextUnlockedQuest(const std::vector<QuestVO>& list,
                                                         const Difficulty& difficulty, const Slot& slot) {
    std::optional<QuestVO> def = drawByWeight(unlikeTheSet(list), slot);
    if (!def) def = drawByWeight(list, slot);
    if (!def && (def = drawAnyway(list))) def->loot_id = difficulty.defaultLoot;
    if (!def) return fallbackFor(difficulty);

    const auto config = getCollectionsConfig();
    if (Singleton::user().unlockedLevelId() < config->lowLevelQuestCap)
        def->loot_id = difficulty.lowLevelLoot;
    if (config->max_quests_per_expiration_time <= questLog().currentQuestsViewedPerExpirationTime())
        def->loot_id = difficulty.defaultLoot;
    return def;
}

// Leaves out retired quests (weight 0), and quests that count the same as another one in the set.
std::vector<QuestVO> QuestManagerV2::unlikeTheSet(std::vector<QuestVO> list) const {
    std::erase_if(list, [this](const QuestVO& def) {
        return def.weight <= 0 || std::ranges::any_of(_tempActiveQuests, [&](const QuestVO& drawn) {
                   return drawn.quest_type == def.quest_type && drawn.target == def.target;
               });
    });
    return list;
}

std::optional<QuestVO> QuestManagerV2::drawByWeight(const std::vector<QuestVO>& list,
                                                    const Slot& slot) const {
    const bool setHasGems =
        std::ranges::any_of(_tempActiveQuests, [this](const QuestVO& drawn) { return paysGems(drawn); });
    std::vector<QuestVO> candidates;
    std::ranges::copy_if(list, std::back_inserter(candidates), [&](const QuestVO& def) {
        return isEligible(def, slot) && canBePlayed(def) && (def.eoc || !setHasGems || !paysGems(def));
    });
    if (candidates.empty()) return std::nullopt;
    const auto drawn = rt::MathUtil::rouletteSelectFromArray(chance(), candidates, &QuestVO::weight);
    return candidates[drawn.value_or(candidates.size() - 1)];
}

std::optional<QuestVO> QuestManagerV2::drawAnyway(std::vector<QuestVO> list) const {
    chance().shuffle(list);
    for (const QuestVO& def : list)
        if (canBePlayed(def) && def.min_level < Singleton::user().unlockedLevelId() && !isInTheSet(def))
            return def;
    return std::nullopt;
}

std::optional<QuestVO> QuestManagerV2::fallbackFor(const Difficulty& difficulty) const {
    for (const Difficulty* from : {&difficulty, &_easy, &_medium, &_hard})
        if (const QuestVO* def = getQuestDef(from->fallbackRow); def && !isInTheSet(*def)) return *def;
    return std::nullopt;
}

bool QuestManagerV2::paysGems(const QuestVO& def) const {
    return lootConfigDefinition()->get(def.loot_id).loot.get("loot_0").name == "uranium";
}

void QuestManagerV2::resetAllQuests() {
    Rewards granted;
    for (const rt::Ref<Quest>& quest : Quests(getActiveQuests()))
        std::ranges::copy(claimQuest(*quest), std::back_inserter(granted));

    QuestLog& log = questLog();
    // Begins the new day before the quests are drawn, because later sets of the same day pay less.
    log.startQuestTimer();
    log.leavePastPeriod();
    log.fillActiveQuests();
    log.updateQuestPerDay();
    UnseenPrizes::add({std::string(PendingRewardPopup::PRIZE), "quests_title", "", granted});
    const bool isInALevel = ScreenID::active() == ScreenID::GAME_MAIN_SCREEN;
    if (!granted.empty() && Singleton::inited() && !isInALevel)
        showPendingRewards(UnseenPrizes::goodsOf(PendingRewardPopup::PRIZE));
}

void QuestManagerV2::tellWhatIsPast() {
    const Rewards paid = UnseenPrizes::goodsOf(PendingRewardPopup::PRIZE);
    if (!paid.empty() && !FLPopUpManager::hasPopupInQueue(PendingRewardPopup::NAME)) showPendingRewards(paid);
}

// If the player has won components of toys, first loads the art of these toys, one after the other.
void QuestManagerV2::showPendingRewards(const Rewards& rewards, std::size_t firstUnloaded) {
    for (std::size_t i = firstUnloaded; i < rewards.size(); ++i) {
        const ComponentDef* component = Singleton::collectibleManager().components().find(rewards[i].name);
        if (rewards[i].type != Rewarder::REWARD_COMPONENT || !component) continue;
        if (firstUnloaded == 0) bus().send(NotificationType::SHOW_LOADING_POPUP);
        return Singleton::mysteryBoxLoaderController().loadSetId(
            component->collectible_id, guarded([this, rewards, i] { showPendingRewards(rewards, i + 1); }));
    }
    bus().send(NotificationType::HIDE_LOADING_POPUP);
    const auto popup = rt::make<PendingRewardPopup>(rewards);
    popup->setExitCallback([] { UnseenPrizes::forget(PendingRewardPopup::PRIZE); });
    popup->pushToQueue();
}

}  // namespace game
