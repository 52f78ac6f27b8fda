#include "features/heist/doors/RewardSystem.h"

#include "features/heist/HeistManager.h"
#include "features/heist/run/HeistKeepPlayingUtil.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "runtime/Runtime.h"
#include "services/bus/HeistNotifications.h"
#include "services/player/User.h"

namespace game {

using namespace NotificationType;

std::optional<RewardDef> RewardSystem::getDoorReward(bool goldenVault, bool avoidVossberg, bool forceVossberg,
                                                     std::vector<int>* excludeRewards,
                                                     bool calculateNewReward) const {
    if (!goldenVault && (forceVossberg || (!avoidVossberg && isVossberg()))) return std::nullopt;
    if (calculateNewReward) {
        std::vector<int> none;
        return getRewardDoor(goldenVault, excludeRewards ? *excludeRewards : none);
    }
    if (_heist.floorRewards.empty()) return std::nullopt;
    return _heist.floorRewards.front();
}

std::optional<RewardDef> RewardSystem::getRewardDoor(bool goldenVault,
                                                     std::vector<int>& excludeRewards) const {
    const auto moment = _heist.specialMoments().getActiveSpecialMoment();
    auto drawn = _heist.heistEvents().getRewardsForEventByFloor(
        _heist.currentEventIndex(), _heist.getCurrentFloorLevel(), excludeRewards, goldenVault,
        moment ? moment->table : std::string());
    if (!drawn) return std::nullopt;
    drawn->calculateRewardAmount();
    const RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const auto prize = rewards.validateRewardFromRewardDef(*drawn, "Heist", SafeMode::On);
    return rewards.whatFits(*prize).front();  // cut down to what the player has room for
}

// The doors without the trap get equal shares of the remaining chance, rounded down to whole percents. So the
// trap may be slightly more likely than configured.
bool RewardSystem::isVossberg() const {
    const int trap = getVossbergPercentage();
    const int others = std::max(_heist.heistConfigVO()->maxDoors - 1, 0);
    const int total = others == 0 ? trap : trap + others * ((100 - trap) / others);
    return trap > 0 && rt::runtime().random().uniform() * total < trap;
}

int RewardSystem::getVossbergPercentage() const {
    const auto moment = _heist.specialMoments().getActiveSpecialMoment();
    const int special = moment ? moment->vossbergPercentage.value_or(-1) : -1;
    return std::clamp(special >= 0 ? special : usualPercentage(), 0, 100);
}

int RandomRewardSystem::usualPercentage() const {
    return 100 / std::max(_heist.heistConfigVO()->maxDoors, 1);
}

// ---- the system of factors ----

void FixedRewardSystem::build() {
    RewardSystem::build();
    on(bus(), HEIST_KEEP_PLAYING_BUTTON_PRESSED, [this] {
        _globalVossbergChance +=
            _heist.heistConfigVO()->fixedRewardSystemVossbergPercentage.keepPlayingButtonPressed;
    });
    on(bus(), HEIST_SET_END_STATE, [this] { _globalVossbergChance = 0; });
}

int FixedRewardSystem::floorsAboveGold() const {
    const int floor = _heist.getCurrentFloorLevel();
    int last = floor;
    for (const int golden : _heist.heistConfigVO()->goldenVaults)
        if (golden < floor) last = golden;
    return floor - last;
}

int FixedRewardSystem::usualPercentage() const {
    const auto factors = _heist.heistConfigVO()->fixedRewardSystemVossbergPercentage;
    const User& user = Singleton::user();
    int chance =
        factors.baseChance + _globalVossbergChance + floorsAboveGold() * factors.distanceFromLastGoldenVault;
    if (factors.enoughCoinsToKeepPlaying != 0) {
        const auto offer = HeistKeepPlayingUtil::getStoreItem();
        if (offer && user.getCurrencyBalance(offer->currency_type) >= offer->price())
            chance += factors.enoughCoinsToKeepPlaying;
    }
    if (_heist.lostLastVault()) {
        chance += factors.lostLastVault;
        if (_heist.previousHeistLostInVault() == _heist.getCurrentFloorLevel())
            chance += factors.previousHeistLostInSameVault;
    }
    return chance + (user.isPayer() ? factors.isPayer : 0);
}

}  // namespace game
