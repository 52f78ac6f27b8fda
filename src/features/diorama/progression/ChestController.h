#pragma once

#include "features/diorama/DioramaTypes.h"

namespace game {

class IDioramaChestPersistence;

struct ChestTierDef {
    struct Chance {
        std::string name;
        double amount = 0, weight = 0;

        static const rt::FieldList& fields();
    };

    int tier = 0;
    int cost = 0;  // stars
    std::vector<Chance> rewards;

    int getTierId() const { return tier; }
    int getCost() const { return cost; }
    const std::vector<Chance>& getRewards() const { return rewards; }
    static const rt::FieldList& fields();
};

struct DioramaChestConfigVO {
    std::vector<ChestTierDef> tiers;  // numbered from 1, in any order

    static Config<DioramaChestConfigVO> get();
};
void fromValue(const rt::Value& document, DioramaChestConfigVO&);

// Sells star chests while there is no sticker to buy. Each chest is a tier higher than the one before, up to
// the highest tier.
class ChestController : public rt::Object {
public:
    ChestController(IDioramaChestPersistence&, Config<DioramaChestConfigVO>);

    const ChestTierDef& getTier() const;
    bool canClaimChest() const;
    [[nodiscard]] RewardDef claimChest();  // spends the stars; the caller grants the reward in the same frame
    void resetTier();

private:
    std::vector<ChestTierDef::Chance> grantableRewards() const;

    IDioramaChestPersistence& _persistence;
    Config<DioramaChestConfigVO> _config;
};

}  // namespace game
