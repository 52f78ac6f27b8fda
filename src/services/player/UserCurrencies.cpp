// What the player owns. A spend is whole or nothing, and what was paid for is never cut by a cap.
#include "services/player/User.h"

#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/GameConfigVO.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/texts/TimeFormat.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;
using Text = User::Text;

constexpr Text COINS = "coins";
constexpr Text COIN_POCKETS[] = {"legacy", "hard", "soft"};  // in the order in which they are spent

constexpr std::pair<Text, Text> PATH_OF_BALANCE[] = {{"uranium", "uranium"},
                                                     {"coal", "coal"},
                                                     {"vessa_coins", "features.VessasSavings.amount"},
                                                     {"heist_bag", "features.Heist.amount"},
                                                     {"stars", "features.FirstTryWin.stars"},
                                                     {"pearls", "features.Narrative.pearls"}};

constexpr Text PRE_GAME_BOOSTERS[] = {"magnet",    "rainbow",   "rainbow_double",
                                      "x_breaker", "butterfly", "plus_extra_moves"};
constexpr Text MID_GAME_BOOSTERS[] = {"single_block_breaker", "row_breaker",     "column_breaker",
                                      "swap_anywhere",        "bonus_detonator", "shuffle_booster",
                                      "bomb_breaker",         "undo_move_spam"};

Text pathOfBalance(Text type) {
    const auto found = std::ranges::find(PATH_OF_BALANCE, type, &std::pair<Text, Text>::first);
    return found == std::end(PATH_OF_BALANCE) ? "" : found->second;
}

Text boosterTypeOf(Text name) {
    if (std::ranges::count(PRE_GAME_BOOSTERS, name)) return User::PREGAME_BOOSTER;
    return std::ranges::count(MID_GAME_BOOSTERS, name) ? User::BOOSTER : "";
}

Text branchOf(Text boosterType) {
    if (boosterType == User::PREGAME_BOOSTER) return "pregameBoosters";
    return boosterType == User::BOOSTER ? "boosters" : "";
}

Value afterSpending(Value pockets, int amount) {
    for (const Text pocket : COIN_POCKETS) {
        const int taken = std::min(amount, pockets[pocket].toInt());
        if (taken <= 0) continue;
        pockets.set(pocket, pockets[pocket].toInt() - taken);
        amount -= taken;
    }
    return pockets;
}

void announceBalance(Text type, int oldValue, int newValue) {
    Singleton::notificationDispatcher().send(
        NotificationType::CURRENCY_UPDATED,
        Value::object({{"oldValue", oldValue}, {"newValue", newValue}, {"type", type}}));
}

}  // namespace

int User::getCurrencyBalance(Text type, Shown shown) const {
    const int balance = std::max(storedBalance(type), 0);
    if (shown == Shown::Truly) return balance;
    const CurrencyCap cap = BootstrapConfig::getGameConfig()->visualCaps.get(type);
    return std::min(std::max(balance, cap.min), cap.max);
}

int User::storedBalance(Text type) const {
    if (const Text path = pathOfBalance(type); !path.empty()) return get(path).toInt();
    if (const Text boosterType = boosterTypeOf(type); !boosterType.empty())
        return getBooster(boosterType, type);
    if (type == "life") return Singleton::lifeManager().numLife();
    if (type == "unlimited_lives") return Singleton::lifeManager().timeLeftForInfiniteSeconds();
    std::int64_t total = 0;
    for (const Text pocket : COIN_POCKETS) total += get({"wallet", type, pocket}).toInt();
    return int(std::min<std::int64_t>(total, CurrencyCap().max));
}

void User::addCurrency(int amount, Text type, Source source) {
    rt::require(amount >= 0, "A negative amount was added to a balance");
    const CurrencyCap cap =
        source == Source::Earned ? BootstrapConfig::getGameConfig()->caps.get(type) : CurrencyCap();
    const int before = getCurrencyBalance(type);
    const int added = int(std::clamp<std::int64_t>(std::int64_t(cap.max) - before, 0, amount));
    if (added > 0) changeBalance(type, added, source);
    announceBalance(type, before, before + added);
}

bool User::spendCurrency(int amount, Text type) {
    const int before = getCurrencyBalance(type);
    if (amount < 0 || amount > before) return false;
    changeBalance(type, -amount, Source::Earned);
    announceBalance(type, before, before - amount);
    return true;
}

void User::changeBalance(Text type, int by, Source source) {
    if (const Text path = pathOfBalance(type); !path.empty())
        return setEarned(path, getCurrencyBalance(type) + by);
    if (const Text boosterType = boosterTypeOf(type); !boosterType.empty())
        return adjustBooster(boosterType, type, by, source);
    if (type != COINS) rt::broken("The profile keeps no balance of this name", type);

    if (by > 0)
        increment({"wallet", COINS, source == Source::Purchased ? "hard" : "soft"}, by);
    else
        set({"wallet", COINS}, afterSpending(get({"wallet", COINS}), -by));
    if (source == Source::Purchased) {
        Singleton::notificationDispatcher().send(NotificationType::REFRESH_CRM_SALE_BADGE, {});
        Singleton::gs().setIdentifier("lastPurchaseTimestamp", TimeFormat::timestamp());
        set("lastPurchaseTimestamp", TimeFormat::timestamp());
    }
    setEarned("coinsBalance", getCurrencyBalance(COINS));
}

int User::getBooster(Text boosterType, Text boosterName) const {
    return std::max(get({branchOf(boosterType), boosterName}).toInt(), 0);
}

void User::adjustBooster(Text boosterType, Text boosterName, int amount, Source source) {
    if (branchOf(boosterType).empty()) return;
    const std::int64_t count = std::int64_t(getBooster(boosterType, boosterName)) + amount;
    setEarned({branchOf(boosterType), boosterName},
              std::clamp<std::int64_t>(count, 0, GameConfig::MAX_BOOSTERS));
    Singleton::notificationDispatcher().send(
        NotificationType::BOOSTERS_CHANGE,
        Value::object({{"boosters", gameBoosters()},
                       {"pregame_boosters", pregameBoosters()},
                       {"type", boosterType},
                       {"boost", boosterName},
                       {"purchased", amount > 0 && source == Source::Purchased}}));
}

void User::processFBIncentive() {
    constexpr Text CLAIM = "fbIncentive";
    if (getOneTimeSeen(CLAIM)) return;
    setOneTimeSeen(CLAIM);
    const int coins = Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY;
    addCurrency(coins, COINS, Source::Earned);
    Singleton::trackingManager().fbLoginBonus(coins);
}

}  // namespace game
