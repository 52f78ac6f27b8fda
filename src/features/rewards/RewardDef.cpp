#include "features/rewards/RewardDef.h"

#include "data/Log.h"
#include "features/rewards/Rewarder.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"

namespace game {

using rt::Value;

static Value entryOf(std::string_view name) {
    return BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG)[name];
}

const rt::FieldList& RewardDef::fields() {
    using R = RewardDef;
    static const rt::FieldList list{{"type", &R::type},
                                    {"name", &R::name},
                                    {"amount", &R::amount},
                                    {"id", &R::id},
                                    {"unique", &R::unique},
                                    {"duplicate", &R::duplicate},
                                    {"replacement", &R::replacement},
                                    {"originalRewardName", &R::originalRewardName},
                                    {"originalRewardAsset", &R::originalRewardAsset},
                                    {"originalRewardAmount", &R::originalRewardAmount},
                                    {"asset", &R::asset},
                                    {"rarity", &R::rarity},
                                    {"considerRatio", &R::considerRatio},
                                    {"minAmount", &R::minAmount},
                                    {"parent", &R::parent},
                                    {"collectible_id", &R::collectible_id}};
    return list;
}

Value RewardDef::toJSONObject() const {
    const Value all = fields().write(this);
    Value record = Value::object();
    for (const auto& [key, value] : all.members())
        if (value.isArray() ? !value.empty() : value.toBool()) record.set(key, value);
    return record;
}

bool RewardDef::isTimed() const {
    return type == Rewarder::REWARD_UNLIMITED_LIVES || type == Rewarder::REWARD_UNLIMITED_BOOSTER;
}

bool RewardDef::isPack() const {
    return type == Rewarder::REWARD_STICKER_PACK;
}

int RewardDef::wholeAmount() const {
    return amount > 0 ? int(std::min<double>(amount, std::numeric_limits<int>::max())) : 0;
}

std::string RewardDef::getTrackingType() const {
    return type == Rewarder::REWARD_CURRENCY && name == "coins" ? name : type;
}

std::string RewardDef::fixedAmount() const {
    if (isPack()) return Singleton::textManager().getText("sticker_pack_holds", rt::numberToText(amount));
    return isTimed() ? TimeFormat::formatTimeAbvSimplified(amount / 1000) : rt::numberToText(amount);
}

std::string RewardDef::toString() const {
    return "{ type: " + type + ",name: " + name + ",amount: " + rt::numberToText(amount) + ",id: " + id +
           " }";
}

RewardDef& RewardDef::convertToFull() {
    if (const Value entry = entryOf(name); entry.isObject()) {
        asset = entry["asset"].toString();
        type = entry["type"].toString();
    }
    return *this;
}

std::string amountText(double count) {
    return "x" + rt::numberToText(count);
}

std::string amountText(const RewardDef& reward) {
    if (reward.isPack()) return reward.fixedAmount();
    return reward.isTimed() ? TimeFormat::formatUnlimitedLivesReward(reward.wholeAmount())
                            : amountText(reward.amount);
}

RewardDef rewardNamed(std::string_view name, double amount) {
    const Value entry = entryOf(name);
    if (entry.isObject())
        return {entry["type"].toString(), entry["name"].toString(), entry["asset"].toString(), amount};
    rt::getLogger("Rewards").warn("RewardsConfig has no \"%s\"", std::string(name).c_str());
    return {};
}

RewardDef parseGSReward(const Value& written) {
    const double amount = written["amount"].toDouble();
    RewardDef reward = written["type"].text() == Rewarder::REWARD_COMPONENT
                           ? RewardDef{written["type"].toString(), written["name"].toString(),
                                       written["asset"].toString(), amount}
                           : rewardNamed(written[written.has("name") ? "name" : "type"].text(), amount);
    reward.replacement = written["replacement"].toString();
    return reward;
}

Rewards parseGSRewards(const Value& list) {
    Rewards rewards;
    for (const Value& written : list.elements())
        if (RewardDef reward = parseGSReward(written); !reward.empty()) rewards.push_back(std::move(reward));
    return rewards;
}

RewardDef consolationPrize() {
    return rewardNamed(Rewarder::REWARD_DUPLICATE_URANIUM,
                       entryOf(Rewarder::REWARD_DUPLICATE_URANIUM)["amount"].toDouble());
}

const rt::FieldList& HeistRewardDef::fields() {
    static const rt::FieldList list{RewardDef::fields(),
                                    {{"maxAmount", &HeistRewardDef::maxAmount},
                                     {"weightNormalVault", &HeistRewardDef::weightNormalVault},
                                     {"weightGoldenVault", &HeistRewardDef::weightGoldenVault}}};
    return list;
}

void HeistRewardDef::calculateRewardAmount() {
    const auto [least, most] = std::minmax(minAmount, maxAmount);
    amount = least == most ? most : std::floor(rt::runtime().random().between(double(least), most + 1.0));
}

}  // namespace game
