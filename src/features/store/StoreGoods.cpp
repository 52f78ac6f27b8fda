// Charges for a purchase, gives the shop's own goods, and records what was bought.
#include "features/store/StoreGoods.h"

#include "features/rewards/Rewards.h"
#include "features/store/OfferConditionsManager.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/StoreManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

#include <algorithm>
#include <ctime>

namespace game {
namespace {

using rt::Value;
using Item = AbstractStoreObject;
using Store = StoreManager;
using Text = std::string_view;
using namespace UserData;

constexpr auto BOUGHT = User::Source::Purchased;
constexpr Text SAVINGS_PACK = "vessaSavings";

constexpr Text CURRENCIES_IN_A_BUNDLE[] = {Store::URANIUM,   Store::COINS, Store::VESSA_COINS,
                                           Store::HEIST_BAG, Store::STARS, Store::PEARLS};

constexpr Text WITH_THEIR_OWN_MOVES[] = {
    "keep_playing_tier_1",    "keep_playing_tier_1_discount", "keep_playing_tier_2",   "keep_playing_tier_3",
    "keep_playing_tier_4",    "keep_playing_tier_5",          "keep_playing_tier_6",   "keep_playing_tier_7",
    "keep_playing_ad_tier_1", "keep_playing_ad_tier_2",       "keep_playing_ad_tier_3"};

User& user() {
    return Singleton::user();
}

// ---- the goods ----

void giveContent(const Item::Content& content) {
    const int amount = std::max(Value(content.amount).toInt(), 0);
    const Text type = content.type;
    LifeManager& hearts = Singleton::lifeManager();
    if (std::ranges::count(CURRENCIES_IN_A_BUNDLE, type)) {
        user().addCurrency(amount, type, BOUGHT);
    } else if (type == Store::BOOSTER || type == Store::PREGAME_BOOSTER) {
        const RewardDef booster = rewardNamed(content.name, amount);
        user().adjustBooster(booster.type, booster.name, amount, BOUGHT);
    } else if (type == Store::UNLIMITED_LIVES) {
        hearts.addInfiniteTime(amount);
    } else if (type == Store::LIFE) {
        hearts.addALife(amount);
        user().setAvatarData(amount, DM_PURCHASED, DM_LIVES_PURCHASE);
    } else if (type == Store::UNLIMITED_BOOSTERS) {
        StoreGoods::find(type)->give({.type = content.type, .name = content.name, .amount = amount});
    } else if (type == Store::EXTEND_LIVES_CAP) {
        if (hearts.maxNumLife() < amount) hearts.setMaxNumLife(amount);
        if (hearts.numLife() < amount) hearts.setNumLife(amount);
    } else if (type == Store::LIVES_RENEWAL_TIMER) {
        if (hearts.replenishTime() > amount) hearts.setReplenishTime(amount);
    } else if (type.find(Store::TRUCK) != type.npos) {
        bus().send(NotificationType::REFRESH_TRUCK);
    }
}

void giveBundle(const Item& item) {
    user().updatePayerTimeStamp();
    if (item.type == Store::BUNDLE && item.amount > 0) user().addCurrency(item.amount, Store::COINS, BOUGHT);
    std::ranges::for_each(item.objects, giveContent);
}

void giveCoinPack(const Item& item) {
    if (item.name.find(SAVINGS_PACK) == item.name.npos)
        return user().addCurrency(item.amount, Store::COINS, BOUGHT);
    const int savings = user().getCurrencyBalance(Store::VESSA_COINS);
    if (!user().spendCurrency(savings, Store::VESSA_COINS)) return;
    user().addCurrency(savings, Store::COINS, BOUGHT);
    Singleton::piggyBankManager().reset();
}

void giveHearts(const Item& item) {
    Singleton::lifeManager().addBeyondTheCap(item.amount);
    user().setAvatarData(item.amount, DM_PURCHASED, DM_LIVES_PURCHASE);
}

void giveBoosters(const Item& item) {
    user().adjustBooster(item.type, item.name, item.amount, BOUGHT);
}

void activatePostGameBooster(const Item& item) {
    user().setAvatarData(1, DM_PURCHASED, DM_KEEP_PLAYING_PURCHASE);
    bus().send(NotificationType::CONTINUED);
    MovesOffer offer;
    if (std::ranges::count(WITH_THEIR_OWN_MOVES, item.name))
        offer = {.extraMoves = item.rewards["moves"].toInt(),
                 .boosters = rt::readRecord<std::vector<std::string>>(item.rewards["boosters"])};
    bus().send(NotificationType::KEEP_PLAYING, offer);
}

void giveCurrency(const Item& item) {
    user().addCurrency(item.amount, item.type, BOUGHT);
}

void giveTokens(const Item& item) {
    Rewarder::claimReward({item.type, item.type, item.asset, double(item.amount)}, "store", Tracking::Off);
}

bool isNotUnlimited(const Item& item) {
    return !user().infiniteBoosterIsActive(item.name);
}

const StoreGoods::Entry GOODS[] = {
    {Store::CURRENCY, {giveCoinPack}},
    {Store::BUNDLE, {giveBundle}},
    {Store::SUBSCRIPTION, {giveBundle}},
    {Store::LIFE, {giveHearts}},
    {Store::HEART_BACK_LIFE, {giveHearts}},
    {Store::UNLIMITED_LIVES,
     {[](const Item& item) { Singleton::lifeManager().addInfiniteTime(item.amount); }}},
    {Store::BOOSTER, {giveBoosters, isNotUnlimited}},
    {Store::PREGAME_BOOSTER, {giveBoosters, isNotUnlimited}},
    {Store::POSTGAME_BOOSTER, {activatePostGameBooster, isNotUnlimited}},
    {Store::URANIUM, {giveCurrency}},
    {Store::COAL, {giveCurrency}},
    {Store::VESSA_COINS, {giveCurrency}},
    {Store::HEIST_BAG, {giveCurrency}},
    {Store::STARS, {giveCurrency}},
    {Store::PEARLS, {giveCurrency}},
    {Store::SEASONAL_TOKEN, {giveTokens}},
    // The shop only takes the price of these. The features that sell them give the goods.
    {Store::STICKER_PACK, {}},
    {Store::HARD_LEVEL_RESPIN, {}},
    {Store::EVENT_MYSTERY_BOX, {}},
    {Store::LAST_RESORT_NORMAL, {}},
    {Store::LAST_RESORT_AGGRO, {}},
    {Store::LAST_RESORT_SOFT, {}},
    {Store::LAST_COMPONENT_COMMON, {}},
    {Store::LAST_COMPONENT_UNCOMMON, {}},
    {Store::LAST_COMPONENT_RARE, {}},
    {Store::FIRST_TRY_WIN_RETRY, {}},
    {Store::KEEP_PLAYING_HEIST, {}},
};

int chargeFor(const Item& item) {
    return item.isForRealMoney() || !StoreGoods::find(item.type) ? 0 : item.price();
}

// ---- the player's records ----

Value countedOnceMore(Value record) {
    return record.set("purchase_qty", std::int64_t(record["purchase_qty"].toInt()) + 1)
        .set("last_purchase_ut", rt::now());
}

void recordProduct(Text sku) {
    const std::time_t time = rt::now() / 1000;
    std::tm local{};
    char date[64] = {};
    std::strftime(date, sizeof date, "%a %b %d %H:%M:%S GMT%z %Y", localtime_r(&time, &local));
    user().setPurchaseData(sku, countedOnceMore(user().getPurchaseData(sku)).set("last_purchase", date));
}

// The helicopter's price and contents change along a ladder (see OfferConditionsManager.h). Records the offer
// that the player saw, and returns `sold` with the contents of that offer.
Item recordHelicopterOffer(const Item& sold) {
    OfferConditionsManager ladder(F_ZIVUZODEDU_SALE);
    ladder.initData(user().getFeatureData(F_ZIVUZODEDU_SALE, DM_OFFER_DATA));
    Value state = user().getFeatureData(F_ZIVUZODEDU_SALE, DM_OFFER_DATA);
    state.set("offerPayed", true);
    if (!state["purchases"].isObject()) state.set("purchases", Value::object());
    const auto rung = ladder.getStoreObjectBasedOnData();
    const bool wasShown = sold.rewards.isArray();
    const Item& offer = !wasShown && rung && rung->sku == sold.sku ? *rung : sold;

    std::string identifier = rt::numberToText(offer.cost()) + "-" + std::to_string(offer.discountAmount);
    std::ranges::replace(identifier, '.', '_');
    user().setZivuzodeduPurchaseData(identifier, countedOnceMore(user().getZivuzodeduPurchaseData(identifier))
                                                     .set("price", offer.cost())
                                                     .set("discount", offer.discountAmount)
                                                     .set("sku", offer.sku));
    user().setFeatureData(F_ZIVUZODEDU_SALE, DM_OFFER_DATA, state);
    user().setAvatarData(1, DM_PURCHASED, DM_ZIVUZODEDU_PURCHASE);

    Item delivered = sold;
    delivered.objects = offer.objects;
    return delivered;
}

}  // namespace

bool StoreManager::canExecute(const Item& item) {
    const Goods* goods = StoreGoods::find(item.type);
    if (item.amount < 0 || (goods && goods->canBeGiven && !goods->canBeGiven(item))) return false;
    return chargeFor(item) <=
           user().getCurrencyBalance(item.currency_type, User::Shown::Truly, item.typeVariant);
}

bool StoreManager::execute(const Item& sold) {
    if (!canExecute(sold)) return false;
    Singleton::gs().saveSoon();
    const int charge = chargeFor(sold);
    if (charge > 0 && !user().spendCurrency(charge, sold.currency_type, sold.typeVariant)) return false;

    const Item item = sold.source == ZIVUZODEDU ? recordHelicopterOffer(sold) : sold;
    if (!item.sku.empty()) recordProduct(item.sku);
    if (const Goods* goods = StoreGoods::find(item.type); goods && goods->give) goods->give(item);
    return true;
}

}  // namespace game
