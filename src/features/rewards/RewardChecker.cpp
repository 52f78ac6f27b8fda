#include "features/rewards/RewardChecker.h"

#include "features/album/StickerManager.h"
#include "features/events/EventManager.h"
#include "features/events/LeagueTickets.h"
#include "features/heist/HeistManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/rewards/Rewarder.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/story/Narrative.h"
#include "services/assets/AssetManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {
namespace {

using namespace Rewarder;
using Time = rt::Milliseconds;

AvatarsManager& avatars() {
    return Singleton::service<AvatarsManager>();
}

// What a heist has won already, but not paid yet.
double inTheBounty(const RewardDef& reward) {
    return Singleton::heistManager().openBounty(reward.name);
}

bool hasRoomForAHeart(const RewardDef& reward, Time) {
    LifeManager& hearts = Singleton::lifeManager();
    return hearts.numLife() + inTheBounty(reward) < hearts.maxNumLife();
}

bool lacksComponent(const RewardDef& reward, Time) {
    return inTheBounty(reward) == 0 && Singleton::user().getCollectionValue(reward.name) == -1;
}

bool lacksAvatar(const RewardDef& reward, Time) {
    return avatars().enabled() && inTheBounty(reward) == 0 && avatars().canUnlock(reward.name);
}

bool canUseATicket(const RewardDef& reward, Time time) {
    return reward.name == REWARD_WEEKEND_LEAGUE_KEY && LeagueTickets::areOfUse(time);
}

struct Rule {
    Text type;
    bool (*holds)(const RewardDef&, Time);
};

constexpr Rule RULES[] = {
    {REWARD_LIFE, hasRoomForAHeart},
    {REWARD_COMPONENT, lacksComponent},
    {REWARD_AVATAR, lacksAvatar},
    {REWARD_EVENT_CURRENCY, canUseATicket},
    {REWARD_HEIST_BAG, [](const RewardDef&, Time) { return Singleton::heistManager().isHeistActive(); }},
    {REWARD_PEARLS, [](const RewardDef&, Time) { return Singleton::narrativeManager().shouldClaimPearls(); }},
    {REWARD_COLLECTION_STICKER,
     [](const RewardDef& reward, Time) { return Singleton::stickerManager().canClaimSticker(reward.name); }},
};

}  // namespace

void RewardChecker::init() {
    if (std::exchange(_inited, true)) return;
    rt::EventDispatcher& bus = Singleton::notificationDispatcher();
    on(bus, NotificationType::CLOSE_REWARD_POPUP, [this] { refreshMask(); });
    on(bus, NotificationType::NEW_COLLECTIBLE, [this] { ++_collectiblesEarnTemp; });
    refreshMask();
}

bool RewardChecker::isValidReward(RewardDef& reward, Time time) const {
    if (reward.empty()) return false;
    if (reward.type == REWARD_VESSA_COINS) return fitsInTheJar(reward);
    const auto rule = std::ranges::find(RULES, reward.type, &Rule::type);
    return rule == std::end(RULES) || rule->holds(reward, time);
}

bool RewardChecker::fitsInTheJar(RewardDef& savings) const {
    const PiggyBankManager& jar = Singleton::piggyBankManager();
    return Singleton::criteriaManager().active() && jar.enabled() && _assets &&
           _assets->hasTexture("vessa_full") && jar.canBeRewarded(savings);
}

std::string RewardChecker::cacheMask() const {
    if (!_inited) return {};
    using std::to_string;
    return to_string(avatars().enabled()) + _avatarCountMask +
           to_string(Singleton::criteriaManager().active()) +
           to_string(Singleton::heistManager().isHeistActive()) +
           to_string(Singleton::eventManager().getActiveEvents().size()) +
           to_string(Singleton::user().getEventCurrency(REWARD_WEEKEND_LEAGUE_KEY)) +
           to_string(_collectiblesEarn);
}

void RewardChecker::refreshMask() {
    _collectiblesEarn = _collectiblesEarnTemp;
    if (avatars().enabled()) _avatarCountMask = std::to_string(avatars().unlockedCount());
}

}  // namespace game
