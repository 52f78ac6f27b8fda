#pragma once
#include "data/Record.h"

#include <string>
#include <vector>

namespace game {

// One prize, as documents, loot tables and saves write it.
struct RewardDef {
    std::string type;         // picks the Reward class
    std::string name;         // of the currency, booster, sticker, loot table, ...
    std::string asset;        // its icon
    double amount = 0;        // of a timed reward: milliseconds
    std::string replacement;  // a list of "RewardsReplacementConfig"

    std::string id;          // within its source
    bool unique = false;     // a box gives it only once
    bool duplicate = false;  // set by the grant: the player had this component already

    // The reward in whose place this one stands.
    std::string originalRewardName, originalRewardAsset;
    int originalRewardAmount = 0;

    std::string rarity;
    bool considerRatio = false;               // a diorama scales the amount by how complete it is,
    int minAmount = 0;                        // but not below this
    std::string parent;                       // the pack that a sticker came from
    std::vector<std::string> collectible_id;  // the sets that a random component is drawn from

    bool empty() const { return type.empty() && name.empty(); }  // stands for "nothing" in a list
    bool isTimed() const;
    bool isPack() const;      // of stickers; `amount` is how many it holds
    int wholeAmount() const;  // never below 0
    std::string getTrackingType() const;
    std::string fixedAmount() const;  // the bare one: "5", "30m ", "4 inside"
    std::string toString() const;
    RewardDef& convertToFull();  // takes type and asset from "RewardsConfig"

    static RewardDef fromJSONObject(const rt::Value& record) { return rt::readRecord<RewardDef>(record); }
    rt::Value toJSONObject() const;  // without what is empty
    static const rt::FieldList& fields();
    bool operator==(const RewardDef&) const = default;
};

inline rt::Value toValue(const RewardDef& reward) {
    return reward.toJSONObject();
}

using Rewards = std::vector<RewardDef>;

// How much a player gets, wherever it stands by a picture: "x5", of coins too, "30m" of what lasts a
// while, and "4 inside" of one pack that holds four stickers. Bare numbers are for what they pay and have,
// for currencies on sale, and for the prizes of a level, where an x already multiplies them ("Prizes x3").
std::string amountText(double count);
std::string amountText(const RewardDef&);

// As "RewardsConfig" describes it; a name that it does not know is logged and gives an empty reward.
RewardDef rewardNamed(std::string_view name, double amount);
RewardDef parseGSReward(const rt::Value& written);  // {name or type, amount, replacement}
Rewards parseGSRewards(const rt::Value& list);      // leaves out unknown ones
RewardDef consolationPrize();                       // "duplicate_uranium": for what cannot be had at all

// A row of the heist's vaults.
struct HeistRewardDef : RewardDef {
    int maxAmount = 0;
    int weightNormalVault = 0, weightGoldenVault = 0;

    void calculateRewardAmount();  // both ends of the range can come up
    static const rt::FieldList& fields();
};

}  // namespace game
