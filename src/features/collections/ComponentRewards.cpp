// Components as prizes. If a reward names only a rarity, a component of that rarity is drawn. After a certain
// number of duplicates, the next draw is sure to give a new one.
#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"
#include "services/bus/CollectionNotifications.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

const SavedMembers COMPONENTS{"features.Components", {{"duplicatedAmount", Take::Earned}}};

using namespace Rewarder;

constexpr Text COMMON = "Common", UNCOMMON = "Uncommon", RARE = "Rare", EPIC = "Epic";
constexpr Text COMP_RARITY_PRIORITY_ORDER[] = {COMMON, UNCOMMON, RARE};

CollectibleManager& collections() {
    return Singleton::collectibleManager();
}

CollectionsConfigVO::PitySystem pitySystem() {
    return CollectionsConfigVO::get()->pitySystem;
}

int drawsInVain() {
    return Singleton::user().getFeatureData(UserData::F_COMPONENTS, UserData::DM_DUPLICATED_AMOUNT).toInt();
}

void setDrawsInVain(std::int64_t draws) {
    if (pitySystem().enabled)
        Singleton::user().setFeatureData(UserData::F_COMPONENTS, UserData::DM_DUPLICATED_AMOUNT, draws);
}

std::optional<RewardDef> oneOf(const Components& components) {
    if (components.empty()) return std::nullopt;
    const std::string& id = rt::runtime().random().pick(components).component_id;
    return RewardDef{std::string(REWARD_COMPONENT), id, id, 1};
}

enum class Duplicates { Welcome, Unwanted };

Components candidates(const RewardDef& drawn, Text rarity, Duplicates duplicates) {
    const CollectibleManager& all = collections();
    const bool anyOpen = duplicates == Duplicates::Welcome;
    if (drawn.collectible_id.empty())
        return anyOpen ? all.getAllCompsWithUnownedCollectible(rarity) : all.getUnownedComps(rarity);
    Components found;
    for (const std::string& set : drawn.collectible_id)
        std::ranges::move(anyOpen ? all.getAllCompsFromSetWithUnownedCollectible(set, rarity)
                                  : all.getUnownedCompsFromSet(set, rarity),
                          std::back_inserter(found));
    return found;
}

class ComponentReward : public Reward {
public:
    using Reward::Reward;

private:
    bool canBeAwarded() const override { return collections().knowsComponent(_def.name); }
    int userValue() const override { return collections().hasComponentByName(_def.name); }
    void awardToUser() override {
        bus().send(NotificationType::NEW_COLLECTIBLE);
        _def.duplicate = collections().claimComponent(_def.name);
        if (_def.duplicate) setDrawsInVain(std::int64_t(drawsInVain()) + 1);
    }
};

class RandCompReward : public ComponentReward {
public:
    RandCompReward(RewardDef def, Text origin, Text rarity) : ComponentReward(std::move(def), origin) {
        if ((_replacement = outOfPity(rarity))) return;
        const auto duplicates = origin == SRC_DUPLICATE_BOX ? Duplicates::Unwanted : Duplicates::Welcome;
        if ((_replacement = oneOf(candidates(_def, rarity, duplicates)))) return;
        const auto other = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(_def, origin);
        _replacement = other && other->type != _def.type ? *other : consolationPrize();
        setDrawsInVain(std::int64_t(drawsInVain()) + 1);
    }

private:
    static std::optional<RewardDef> outOfPity(Text rarity) {
        const auto pity = pitySystem();
        if (!pity.enabled || drawsInVain() < pity.duplicatedAmount) return std::nullopt;
        auto pick = oneOf(collections().getUnownedComps(rarity));
        for (const Text other : COMP_RARITY_PRIORITY_ORDER)
            if (!pick) pick = oneOf(collections().getUnownedComps(other));
        if (pick) setDrawsInVain(0);
        return pick;
    }
};

class UniqueComponentReward : public Reward {
public:
    UniqueComponentReward(RewardDef def, Text origin, Text rarity) : Reward(std::move(def), origin) {
        _replacement = oneOf(collections().getUnownedComps(rarity));
        if (!_replacement) _replacement = oneOf(collections().getAllCompsWithUnownedCollectible(rarity));
        if (!_replacement) _replacement = consolationPrize();
    }
};

template <class T> RewardClasses::Factory ofRarity(Text rarity) {
    return [rarity](const RewardDef& def, Text origin) { return std::make_unique<T>(def, origin, rarity); };
}

const RewardClasses::Entry ENTRIES[] = {
    {REWARD_COMPONENT, makeReward<ComponentReward>},
    {REWARD_R_COMP_COMMON, ofRarity<RandCompReward>(COMMON)},
    {REWARD_R_COMP_UNCOMMON, ofRarity<RandCompReward>(UNCOMMON)},
    {REWARD_R_COMP_RARE, ofRarity<RandCompReward>(RARE)},
    {REWARD_R_COMP_EPIC, ofRarity<RandCompReward>(EPIC)},
    {REWARD_U_COMP_COMMON, ofRarity<UniqueComponentReward>(COMMON)},
    {REWARD_U_COMP_UNCOMMON, ofRarity<UniqueComponentReward>(UNCOMMON)},
    {REWARD_U_COMP_RARE, ofRarity<UniqueComponentReward>(RARE)},
};

bool lacksComponent(RewardDef& reward, rt::Milliseconds) {
    return inTheBounty(reward) == 0 && Singleton::user().getCollectionValue(reward.name) == -1;
}

template <const Text& RARITY> bool isCollecting(RewardDef& drawn, rt::Milliseconds) {
    return !candidates(drawn, RARITY, Duplicates::Welcome).empty();
}

// Holds while any collectible with a component of this rarity is incomplete.
template <const Text& RARITY> RewardRule whileCollecting() {
    return {.holds = isCollecting<RARITY>, .otherwise = "complete_collection"};
}

const RewardRules::Entry RULES[] = {
    {REWARD_COMPONENT, {.holds = lacksComponent}},         {REWARD_R_COMP_COMMON, whileCollecting<COMMON>()},
    {REWARD_R_COMP_UNCOMMON, whileCollecting<UNCOMMON>()}, {REWARD_R_COMP_RARE, whileCollecting<RARE>()},
    {REWARD_R_COMP_EPIC, whileCollecting<EPIC>()},         {REWARD_U_COMP_COMMON, whileCollecting<COMMON>()},
    {REWARD_U_COMP_UNCOMMON, whileCollecting<UNCOMMON>()}, {REWARD_U_COMP_RARE, whileCollecting<RARE>()}};

}  // namespace

void User::setCollectionValue(Text id, Milliseconds obtainedAt) {
    migrateCollectionToStickers();
    setFeatureData(UserData::F_STICKERS, "collectionsMoved", true);
    _collectionsMapper.set({id}, obtainedAt);
    const std::string category = collections().getCategoryNameByCollectionId(id);
    if (category.empty()) return;
    if (collectionPieces().has(category)) return increment({COLLECTION_PIECES, category});
    set({COLLECTION_PIECES, category}, collections().calculatePiecesByCategory(category));
}

}  // namespace game
