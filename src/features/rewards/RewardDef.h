#pragma once
#include "data/Record.h"

#include <string>
#include <vector>

namespace game {

// One prize, in the form that documents, loot tables and saves use.
struct RewardDef {
    std::string type;         // chooses the Reward class
    std::string name;         // of the currency, booster, sticker, loot table, ...
    std::string asset;        // its icon
    double amount = 0;        // of a timed reward: milliseconds
    std::string replacement;  // a list of "RewardsReplacementConfig"

    std::string id;          // key of the row that it was read from, such as "loot_0"
    bool unique = false;     // a box gives it only once
    bool duplicate = false;  // set when it is granted: the player already had this component

    // The reward that this one has replaced.
    std::string originalRewardName, originalRewardAsset;
    int originalRewardAmount = 0;

    std::string rarity;
    bool considerRatio = false;               // a diorama multiplies the amount by its ratio()
    int minAmount = 0;                        // the lowest amount, in a diorama or in a heist
    std::string parent;                       // the pack that a sticker came from
    std::vector<std::string> collectible_id;  // the sets that a random component is drawn from

    bool empty() const { return type.empty() && name.empty(); }  // an empty one means "nothing" in a list
    bool isTimed() const;
    bool isPack() const;      // of stickers; `amount` is how many it holds
    int wholeAmount() const;  // never below 0
    std::string getTrackingType() const;
    std::string fixedAmount() const;  // the plain amount: "5", "30m ", "4 inside"
    std::string toString() const;
    RewardDef& convertToFull();  // takes type and asset from "RewardsConfig"

    static RewardDef fromJSONObject(const rt::Value& record) { return rt::readRecord<RewardDef>(record); }
    rt::Value toJSONObject() const;  // leaves out empty members
    static const rt::FieldList& fields();
    bool operator==(const RewardDef&) const = default;
};

inline rt::Value toValue(const RewardDef& reward) {
    return reward.toJSONObject();
}

using Rewards = std::vector<RewardDef>;

// The amount as a text beside a picture: "x5", also for coins, "30m" for timed rewards, and "4 inside" for a
// pack with four stickers. Use bare numbers for prices and balances, for currencies on sale, and for the
// prizes of a level, where an x already multiplies them ("Prizes x3").
std::string amountText(double count);
std::string amountText(const RewardDef&);

// Takes the reward from "RewardsConfig". If the name is unknown, logs it and returns an empty reward.
RewardDef rewardNamed(std::string_view name, double amount);
RewardDef parseGSReward(const rt::Value& written);  // {name or type, amount, replacement}
Rewards parseGSRewards(const rt::Value& list);      // leaves out unknown rewards
RewardDef consolationPrize();                       // "duplicate_uranium", if nothing else can be given

// A row of the heist's vaults.
struct HeistRewardDef : RewardDef {
    int maxAmount = 0;
    int weightNormalVault = 0, weightGoldenVault = 0;

    void calculateRewardAmount();  // random, from minAmount to maxAmount inclusive
    static const rt::FieldList& fields();
};

}  // namespace game
