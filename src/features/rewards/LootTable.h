#pragma once
#include "features/rewards/RewardDef.h"
#include "services/config/BootstrapConfig.h"

namespace game {

// A table of prizes: {"giftall": false, "loot": {"loot_0": {"reward_type": "coins", "quantity": 10, "weight":
// 3}}}. A reward_type that is no prize names another table. The configuration's tables are shared, so remove
// rows only from a copy.
struct LootTable {
    std::string id, desc, box_description;
    std::string extraid;   // an entry of extraQuestsReward
    bool giftall = false;  // a roll gives every row

    // All three have the same keys.
    std::vector<std::string> keys;
    rt::OrderedMap<RewardDef> loot;
    rt::OrderedMap<double> weights;

    Rewards rollForPrize() const;
    std::string rollKey() const;  // by weight; the last row if all weights are 0, empty if there are no rows
    void removeRow(std::string_view key);
    void removeRows(const std::function<bool(const RewardDef&)>& isUnwanted);
    LootTable whatCanBeWon() const;  // rows that can be won now; if none, those with a replacement

    static LootTable fromJSONObject(const rt::Value& record);
};

inline void fromValue(const rt::Value& record, LootTable& table) {
    table = LootTable::fromJSONObject(record);
}

// The reward for a row's reward_type, if it is something that the shop sells (store/StoreManager.cpp) or an
// avatar (social/AvatarReward.cpp). An unknown word gives no value.
std::optional<RewardDef> goodsNamed(std::string_view word);   // a booster, a currency or a heart
std::optional<RewardDef> avatarNamed(std::string_view word);  // an empty reward if the player cannot win it

// The document "LootConfig".
struct LootConfigVO {
    rt::Value ab;
    rt::OrderedMap<LootTable> definitions;
    rt::Value store;      // what the store of boxes and sticker packs offers
    rt::Value lootPools;  // of win streaks
    rt::OrderedMap<LootTable> questsV2;
    rt::Value extraQuestsReward;  // id -> {loot}: the additional reward that a reward's popup offers

    static Config<LootConfigVO> get();
};

void fromValue(const rt::Value& document, LootConfigVO&);

}  // namespace game
