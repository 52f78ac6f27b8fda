#include "features/album/StickerRewardController.h"

#include "data/MathUtil.h"
#include "features/album/StickerManager.h"
#include "features/rewards/Rewarder.h"
#include "runtime/Runtime.h"

namespace game {
namespace {

using Rarities = StickerRarityTypes;
using Weights = rt::OrderedMap<int>;

HoloConversion conversionOf(std::string_view rarity) {
    return StickersCollectionExtraConfigVO::conversionOf(rarity).value_or(HoloConversion());
}

// What one pack can still give, by rarity.
class Pools {
public:
    Pools(StickerManager& album, Weights packWeights) : _packWeights(std::move(packWeights)) {
        for (StickerDef* sticker : album.getStickersDefs())
            if (sticker->enabled() && !sticker->capReached() && album.canClaimSticker(sticker->id()))
                (sticker->isHolo() ? _holo : _normal)[sticker->stickerRarity()].push_back(sticker);
    }

    // How many draws are sure to give a sticker. A drawn holo also removes its plain twin from the pool, so a
    // holo and its twin add only one.
    int surelyDrawn() const {
        std::map<std::string, int> draws;
        const Weights open = poolWeights();
        for (const auto& [pool, weight] : open)
            for (const StickerDef* sticker : _normal.get(pool))
                draws[sticker->id()] = sticker->copiesWanted();
        if (open.contains(Rarities::HOLO))
            for (const auto& [rarity, weight] : holoWeights())
                for (const StickerDef* holo : _holo.get(rarity)) draws[holo->atlas()] = 1;
        int all = 0;
        for (const auto& [sticker, times] : draws) all += times;
        return all;
    }

    const StickerDef* draw() {
        const auto pool = rt::MathUtil::rouletteSelect(random(), poolWeights());
        if (!pool) return nullptr;
        return *pool == Rarities::HOLO ? drawHolo() : drawNormal(*pool);
    }

private:
    static rt::Random& random() { return rt::runtime().random(); }

    Weights holoWeights() const {
        Weights weights;
        for (const auto& [rarity, stickers] : _holo)
            if (const int rate = conversionOf(rarity).dropRate; rate > 0 && !stickers.empty())
                weights[rarity] = rate;
        return weights;
    }

    Weights poolWeights() const {
        Weights weights;
        for (const auto& [pool, weight] : _packWeights) {
            const bool isEmpty = pool == Rarities::HOLO ? holoWeights().empty() : _normal.get(pool).empty();
            if (weight > 0 && !isEmpty) weights[pool] = weight;
        }
        return weights;
    }

    const StickerDef* drawHolo() {
        const std::string rarity = *rt::MathUtil::rouletteSelect(random(), holoWeights());
        StickerDef* holo = random().pick(_holo[rarity]);
        std::erase(_holo[rarity], holo);
        std::erase_if(_normal[rarity], [&](const StickerDef* twin) { return twin->id() == holo->atlas(); });
        return holo;
    }

    const StickerDef* drawNormal(const std::string& rarity) {
        StickerDef* sticker = random().pick(_normal[rarity]);
        if (++_drawn[sticker] >= sticker->copiesWanted()) std::erase(_normal[rarity], sticker);
        return sticker;
    }

    Weights _packWeights;
    rt::OrderedMap<Stickers> _normal, _holo;
    std::map<const StickerDef*, int> _drawn;
};

}  // namespace

Rewards StickerRewardController::rollStickersRewards(std::string_view stickerPackId, int amountRolled,
                                                     const std::optional<RewardDef>& safeReward) const {
    const auto config = StickersCollectionExtraConfigVO::get();
    const Weights* weights = config->stickerPacksRarity.find(stickerPackId);
    if (!weights) return {};

    Pools pools(_album, *weights);
    Rewards rolled;
    while (std::ssize(rolled) < amountRolled) {
        const StickerDef* sticker = pools.draw();
        if (!sticker && !safeReward) break;
        rolled.push_back(sticker ? StickerManager::rewardOf(*sticker) : *safeReward);
        if (sticker) rolled.back().parent = stickerPackId;
    }
    return rolled;
}

int StickerRewardController::surelyRolls(std::string_view stickerPackId) const {
    return Pools(_album, StickersCollectionExtraConfigVO::get()->stickerPacksRarity.get(stickerPackId))
        .surelyDrawn();
}

Rewards StickerRewardController::getStickerPackRewards(std::string_view sticker_pack_id) {
    return {{.type = std::string(Rewarder::REWARD_STICKER_PACK),
             .name = std::string(sticker_pack_id),
             .amount = 1}};
}

std::vector<std::string> StickerRewardController::getRewardAssetNames(const Rewards& rewards) {
    std::vector<std::string> names;
    for (const RewardDef& reward : rewards)
        names.push_back(reward.type == Rewarder::REWARD_COLLECTION_STICKER
                            ? StickerDef::normalIdOf(reward.asset)
                            : reward.asset);
    return names;
}

}  // namespace game
