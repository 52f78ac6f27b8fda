// The kinds of reward that belong to no feature.
#include "features/rewards/Reward.h"

#include "data/Log.h"
#include "features/rewards/LootTable.h"
#include "features/rewards/Rewarder.h"
#include "services/player/GrantAudit.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

namespace game {

void Reward::award() {
    const int before = userValue();
    awardToUser();
    const int after = userValue();
    _replacement.reset();
    GrantAudit{_origin, _def.type, _def.name, before, after, _def.amount, _earnType}.log();
}

int Reward::userValue() const {
    rt::broken("A reward that only resolves was awarded", _def.type);
}

void Reward::awardToUser() {
    rt::broken("A reward that only resolves was awarded", _def.type);
}

bool CurrencyReward::canBeAwarded() const {
    if (User::canAddCurrency(_def.name, _typeVariant)) return true;
    rt::getLogger("Rewards").warn("%s: there is no currency \"%s\"", _origin.c_str(), _def.name.c_str());
    return false;
}

int CurrencyReward::userValue() const {
    return Singleton::user().getCurrencyBalance(_def.name, User::Shown::Truly, _typeVariant);
}

void CurrencyReward::awardToUser() {
    Singleton::user().addCurrency(_def.wholeAmount(), _def.name, User::Source::Earned, _typeVariant);
}

namespace {

class LifeReward : public Reward {
public:
    using Reward::Reward;

private:
    int userValue() const override { return Singleton::lifeManager().numLife(); }
    void awardToUser() override { Singleton::lifeManager().addBeyondTheCap(_def.wholeAmount()); }
};

bool hasRoomForAHeart(RewardDef& reward, rt::Milliseconds) {
    LifeManager& hearts = Singleton::lifeManager();
    return hearts.numLife() + inTheBounty(reward) < hearts.maxNumLife();
}

class UnlimitedLivesReward : public Reward {
public:
    using Reward::Reward;

private:
    int userValue() const override { return Singleton::lifeManager().timeLeftForInfiniteSeconds(); }
    rt::Milliseconds timeLeft() const override { return rt::Milliseconds(1000) * userValue(); }
    void awardToUser() override { Singleton::lifeManager().addInfiniteTime(_def.wholeAmount()); }
};

class LootTableReward : public Reward {
public:
    LootTableReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) {
        const auto config = LootConfigVO::get();
        const LootTable* table = config->definitions.find(_def.name);
        if (!table) rt::getLogger("Rewards").warn("LootConfig has no table \"%s\"", _def.name.c_str());
        const Rewards rolled = table ? table->whatCanBeWon().rollForPrize()
                                     : Rewards{{"currency", "uranium", "uranium_icon", 5}};
        _replacement = rolled.empty() ? RewardDef() : rolled.front();
    }
};

const RewardClasses::Entry ENTRIES[] = {
    {Rewarder::REWARD_CURRENCY, makeReward<CurrencyReward>},
    {Rewarder::REWARD_STARS, makeReward<StarReward>},
    {Rewarder::REWARD_LIFE, makeReward<LifeReward>},
    {Rewarder::REWARD_UNLIMITED_LIVES, makeReward<UnlimitedLivesReward>},
    {Rewarder::REWARD_LOOT_TABLE, makeReward<LootTableReward>},
};

const RewardRules::Entry RULE{Rewarder::REWARD_LIFE, {.holds = hasRoomForAHeart}};

}  // namespace
}  // namespace game
