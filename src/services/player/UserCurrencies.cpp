// What the player owns. Spending takes the whole amount or nothing. No cap limits what was bought.
#include "services/player/User.h"

#include "board/boosters/BoosterType.h"
#include "data/StringUtil.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/GameConfigVO.h"
#include "services/gs/GS.h"
#include "services/gs/state/Wallet.h"
#include "services/player/GrantAudit.h"
#include "services/player/LifeManager.h"
#include "services/player/LocalPersist.h"
#include "services/player/UserData.h"
#include "services/texts/TimeFormat.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;
using Text = User::Text;

constexpr Text COINS = "coins", URANIUM = "uranium", VESSA_COINS = "vessa_coins", KEYS = "keys";

constexpr std::pair<Text, Text> PATH_OF_BALANCE[] = {{"uranium", "uranium"},
                                                     {"coal", "coal"},
                                                     {"vessa_coins", "features.VessasSavings.amount"},
                                                     {"heist_bag", "features.Heist.amount"},
                                                     {"stars", "features.FirstTryWin.stars"},
                                                     {"pearls", "features.Narrative.pearls"}};

constexpr User::Milliseconds STARTER_PACK_WINDOW = 259'200'000;

// Returns an empty path if the balance is not a plain number in the state.
std::string pathOfBalance(Text type, Text typeVariant) {
    const auto found = std::ranges::find(PATH_OF_BALANCE, type, &std::pair<Text, Text>::first);
    if (found != std::end(PATH_OF_BALANCE)) return std::string(found->second);
    return typeVariant.empty() ? "" : "features.Narrative." + std::string(type);
}

std::string keyOfSku(Text sku) {
    return rt::StringUtil::replaceAll(sku, ".", "_");
}

Text branchOf(Text boosterType) {
    if (boosterType == User::PREGAME_BOOSTER) return "pregameBoosters";
    return boosterType == User::BOOSTER ? "boosters" : "";
}

void announceBalance(Text type, int oldValue, int newValue) {
    bus().send(NotificationType::CURRENCY_UPDATED,
               {.oldValue = oldValue, .newValue = newValue, .type = std::string(type)});
}

}  // namespace

int User::applyCurrencyCap(int value, Text type, Shown shown) {
    const auto config = BootstrapConfig::getGameConfig();
    const CurrencyCap cap = (shown == Shown::Capped ? config->visualCaps : config->caps).get(type);
    return std::min(std::max(value, cap.min), cap.max);
}

int User::getCurrencyBalance(Text type, Shown shown, Text typeVariant) const {
    const int balance = std::max(storedBalance(type, typeVariant), 0);
    return shown == Shown::Truly ? balance : applyCurrencyCap(balance, type, shown);
}

int User::storedBalance(Text type, Text typeVariant) const {
    if (const Text boosterType = BoosterType::getBoosterType(type); !boosterType.empty())
        return getBooster(boosterType, type);
    if (type == KEYS) return activeKeyEvent().empty() ? 0 : getKeyTotalAmount(activeKeyEvent());
    if (type == "life") return Singleton::lifeManager().numLife();
    if (type == "unlimited_lives") return Singleton::lifeManager().timeLeftForInfiniteSeconds();
    if (const std::string path = pathOfBalance(type, typeVariant); !path.empty()) return get(path).toInt();
    const gs::Currency* currency =
        Singleton::gs().isInitialized() ? Singleton::gs().wallet().getCurrency(type) : nullptr;
    return currency ? currency->balance() : 0;
}

bool User::canAddCurrency(Text type, Text typeVariant) {
    return type == COINS || !pathOfBalance(type, typeVariant).empty();
}

void User::addCurrency(int amount, Text type, Source source, Text typeVariant) {
    rt::require(amount >= 0, "A negative amount was added to a balance");
    const int most = source == Source::Earned ? applyCurrencyCap(CurrencyCap().max, type) : CurrencyCap().max;
    const int before = getCurrencyBalance(type, Shown::Truly, typeVariant);
    const int added = int(std::clamp<std::int64_t>(std::int64_t(most) - before, 0, amount));
    if (added > 0) {
        if (type == VESSA_COINS && before == 0) Singleton::trackingManager().vessasSavingsStart();
        changeBalance(type, typeVariant, added, source);
        if (source == Source::Purchased && (type == COINS || type == URANIUM))
            setAvatarData(added, UserData::DM_PURCHASED, type);
    }
    if (type == VESSA_COINS) Singleton::trackingManager().vessasSavingsProgress(before + added);
    announceBalance(type, before, before + added);
}

bool User::spendCurrency(int amount, Text type, Text typeVariant) {
    const int before = getCurrencyBalance(type, Shown::Truly, typeVariant);
    const bool isFree = infiniteBoosterIsActive(type);
    if (amount < 0 || (amount > before && !isFree)) return false;
    const int taken = isFree ? 0 : amount;
    if (taken > 0) {
        changeBalance(type, typeVariant, -taken, Source::Earned);
        if (type == COINS || type == URANIUM) setAvatarData(taken, UserData::DM_SPEND, type);
    }
    announceBalance(type, before, before - taken);
    return true;
}

void User::changeBalance(Text type, Text typeVariant, int by, Source source) {
    if (const Text boosterType = BoosterType::getBoosterType(type); !boosterType.empty())
        return adjustBooster(boosterType, type, by, source);
    if (type == "life") {
        for (int heart = 0; heart < -by; ++heart) Singleton::lifeManager().spendALife();
        return;
    }
    if (type == KEYS && by < 0) return changeKeyTotalAmount(activeKeyEvent(), by);
    if (const std::string path = pathOfBalance(type, typeVariant); !path.empty())
        return setEarned(path, getCurrencyBalance(type, Shown::Truly, typeVariant) + by);
    if (type != COINS) rt::broken("The profile keeps no balance of this name", type);
    alterWallet(by, source);
}

void User::alterWallet(int by, Source source) {
    gs::Currency& coins = *Singleton::gs().wallet().getCurrency(COINS);
    if (by > 0)
        coins.add(by, source == Source::Purchased ? gs::CurrencySource::HARD : gs::CurrencySource::SOFT);
    else
        coins.consume(-by);
    if (source == Source::Purchased) {
        bus().send(NotificationType::REFRESH_CRM_SALE_BADGE);
        Singleton::gs().setIdentifier(LAST_PURCHASE_TIMESTAMP, TimeFormat::timestamp());
        updatePayerTimeStamp();
    }
    setEarned(COINS_BALANCE, getCurrencyBalance(COINS));
}

int User::getEventCurrency(Text currencyName) const {
    return std::max(get({EVENT_CURRENCIES, currencyName}).toInt(), 0);
}

void User::addEventCurrency(Text currencyName, int amount) {
    const std::int64_t total = std::int64_t(getEventCurrency(currencyName)) + amount;
    setEarned({EVENT_CURRENCIES, currencyName}, std::clamp<std::int64_t>(total, 0, CurrencyCap().max));
}

bool User::spendEventCurrency(Text currencyName, int amount) {
    if (amount < 0 || amount > getEventCurrency(currencyName)) return false;
    addEventCurrency(currencyName, -amount);
    return true;
}

// ---- boosters ----

int User::getBooster(Text boosterType, Text boosterName) const {
    return std::max(get({branchOf(boosterType), boosterName}).toInt(), 0);
}

// A prize can raise the number of boosters to MAX_BOOSTERS at most, but a purchase can raise it further. If
// the player already has more than MAX_BOOSTERS, a prize changes nothing.
void User::adjustBooster(Text boosterType, Text boosterName, int amount, Source source) {
    if (branchOf(boosterType).empty() || infiniteBoosterIsActive(boosterName, amount)) return;
    const int held = getBooster(boosterType, boosterName);
    const int most =
        source == Source::Purchased ? CurrencyCap().max : std::max(held, GameConfig::MAX_BOOSTERS);
    setEarned({branchOf(boosterType), boosterName},
              std::clamp<std::int64_t>(std::int64_t(held) + amount, 0, most));
    bus().send(NotificationType::BOOSTERS_CHANGE, {.boosters = gameBoosters(),
                                                   .pregame_boosters = pregameBoosters(),
                                                   .type = std::string(boosterType),
                                                   .boost = std::string(boosterName),
                                                   .purchased = amount > 0 && source == Source::Purchased});
}

void User::updateInfiniteBoosters(Value savedForms) {
    _infiniteBoosters = std::move(savedForms);
    for (const auto& [name, form] : _infiniteBoosters.members())
        if (_unlimitedBoosterMapper.get({name}) != form) _unlimitedBoosterMapper.set({name}, form);
}

bool User::infiniteBoosterIsActive(Text boosterName, int amount) const {
    const Value& form = _infiniteBoosters[boosterName];
    return amount <= 0 && form["boosterIsActive"].toBool() &&
           rt::now() < form["boosterExpirationTime"].toInt64();
}

bool User::unlimitedBoosterIsEmpty() {
    _infiniteBoosters = unlimitedBoosters();
    return _infiniteBoosters.empty();
}

// ---- purchases ----

Value User::getPurchaseData(Text sku) const {
    return _purchases.get({keyOfSku(sku)}, Value::object({{"sku", sku}, {"purchase_qty", 0}}));
}

void User::setPurchaseData(Text sku, Value record) {
    _purchases.set({keyOfSku(sku)}, std::move(record));
}

Value User::getZivuzodeduPurchaseData(Text identifier) const {
    return _purchases.get({UserData::F_ZIVUZODEDU_SALE, identifier}, Value::object({{"purchase_qty", 0}}));
}

void User::setZivuzodeduPurchaseData(Text identifier, Value record) {
    _purchases.set({UserData::F_ZIVUZODEDU_SALE, identifier}, std::move(record));
}

User::Milliseconds User::starterPackTime() {
    return getOrSetDefault(STARTERPACK_TIME, rt::now() + STARTER_PACK_WINDOW).toInt64();
}

void User::updatePayerTimeStamp() {
    setEarned(LAST_PURCHASE_TIMESTAMP, TimeFormat::timestamp());
}

bool User::isLapsedPayerV2(Milliseconds elapsedTime) const {
    return elapsedTime > 0 &&
           (double(TimeFormat::timestamp()) - double(lastPurchaseTimestamp())) * 1000 >= double(elapsedTime);
}

// ---- connected accounts ----

bool User::payIncentive(Text claim, int coins) {
    if (getOneTimeSeen(claim)) return false;
    Singleton::gs().saveSoon();  // saves the claim and the coins together
    setOneTimeSeen(claim);
    const int before = getCurrencyBalance(COINS);
    addCurrency(coins, COINS, Source::Earned);
    GrantAudit{claim, "currency", COINS, before, getCurrencyBalance(COINS)}.log();
    return true;
}

void User::processFBIncentive() {
    const int coins = Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY;
    if (payIncentive("fbIncentive", coins)) Singleton::trackingManager().fbLoginBonus(coins);
}

// Early versions saved the connection in the state. After a reinstall, only the coins that were paid for it
// show that the player has connected.
bool User::connectedToFB() const {
    return Singleton::localPersist().localData().connectedToFacebook || get("connectedToFB").toBool() ||
           getOneTimeSeen("fbIncentive");
}

void User::setConnectedToFB(bool connected) {
    if (connected == Singleton::localPersist().localData().connectedToFacebook) return;
    set("connectedToFB", {});
    Singleton::localPersist().edit([=](LocalData& data) { data.connectedToFacebook = connected; });
}

bool User::connectedToSIWA() const {
    return Singleton::localPersist().localData().connectedToSIWA;
}

void User::setConnectedToSIWA(bool connected) {
    if (connected == connectedToSIWA()) return;
    if (connected) payIncentive("siwaIncentive", Singleton::gameConfig().SIWA_INCENTIVE_REWARD_QTY);
    Singleton::localPersist().edit([=](LocalData& data) { data.connectedToSIWA = connected; });
}

}  // namespace game
