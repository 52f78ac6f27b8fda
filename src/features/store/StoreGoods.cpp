// What each type of item gives. A type that is not listed is neither charged nor given here.
#include "features/store/StoreManager.h"

#include "features/album/StickerManager.h"
#include "features/events/EventManager.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/Rewards.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/store/OfferConditionsManager.h"
#include "features/store/PiggyBankManager.h"
#include "runtime/clock/TimeSource.h"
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

const EventDef* keyEvent() {
    return Singleton::eventManager().getActiveEventWithSpecialCurrency("key");
}

// ---- the goods ----

void giveUnlimitedBooster(Text name, rt::Milliseconds duration) {
    Singleton::unlimitedBoosterManager().CRMUnlimitedGift(name, duration);
}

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
        giveUnlimitedBooster(content.name, amount);
    } else if (type == Store::EXTEND_LIVES_CAP) {
        if (hearts.maxNumLife() < amount) hearts.setMaxNumLife(amount);
        if (hearts.numLife() < amount) hearts.setNumLife(amount);
    } else if (type == Store::LIVES_RENEWAL_TIMER) {
        if (hearts.replenishTime() > amount) hearts.setReplenishTime(amount);
    } else if (type.find(Store::TRUCK) != type.npos) {
        bus().send(NotificationType::REFRESH_TRUCK, {});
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
    bus().send(NotificationType::CONTINUED, {});
    bus().send(NotificationType::KEEP_PLAYING, std::ranges::count(WITH_THEIR_OWN_MOVES, item.name)
                                                   ? Value::object({{"extraMoves", item.rewards["moves"]},
                                                                    {"boosters", item.rewards["boosters"]}})
                                                   : Value());
}

void giveCurrency(const Item& item) {
    user().addCurrency(item.amount, item.type, BOUGHT);
}

void giveTokens(const Item& item) {
    Rewarder::claimReward({item.type, item.type, item.asset, double(item.amount)}, "store", Tracking::Off);
}

void boostQuest(const Item& item) {
    const rt::Milliseconds end = rt::now() + item.amount;
    if (Singleton::eventManager().getActiveEventById(item.name)) {
        UserEventProgressVO::edit(item.name, [&](UserEventProgressVO& progress) {
            progress.questBoostEndTime = double(end);
            progress.questDuration = item.amount;
        });
    }
    Singleton::questManager().getBoostableQuest(item.name)->setBoostEndTime(end);
}

void givenByTheBuyer(const Item&) {}

bool isNotUnlimited(const Item& item) {
    return !user().infiniteBoosterIsActive(item.name);
}

struct Goods {
    Text type;
    void (*give)(const Item&);
    bool (*canBeGiven)(const Item&) = nullptr;
};

constexpr Goods GOODS[] = {
    {Store::CURRENCY, giveCoinPack},
    {Store::BUNDLE, giveBundle},
    {Store::SUBSCRIPTION, giveBundle},
    {Store::LIFE, giveHearts},
    {Store::HEART_BACK_LIFE, giveHearts},
    {Store::UNLIMITED_LIVES, [](const Item& item) { Singleton::lifeManager().addInfiniteTime(item.amount); }},
    {Store::BOOSTER, giveBoosters, isNotUnlimited},
    {Store::PREGAME_BOOSTER, giveBoosters, isNotUnlimited},
    {Store::POSTGAME_BOOSTER, activatePostGameBooster, isNotUnlimited},
    {Store::UNLIMITED_BOOSTERS, [](const Item& item) { giveUnlimitedBooster(item.name, item.amount); }},
    {Store::URANIUM, giveCurrency},
    {Store::COAL, giveCurrency},
    {Store::VESSA_COINS, giveCurrency},
    {Store::HEIST_BAG, giveCurrency},
    {Store::STARS, giveCurrency},
    {Store::PEARLS, giveCurrency},
    {Store::SEASONAL_TOKEN, giveTokens},
    {Store::KEYS, [](const Item& item) { user().changeKeyTotalAmount(keyEvent()->id, item.amount); },
     [](const Item&) { return keyEvent() != nullptr; }},
    {Store::DAILY_QUEST_EXTEND_EXPIRED, [](const Item&) { Singleton::dailyLoginManager().claimReward(); }},
    {Store::QUEST_BOOST, boostQuest,
     [](const Item& item) { return Singleton::questManager().getBoostableQuest(item.name) != nullptr; }},
    {Store::QUEST_EXTENSION, [](const Item&) { Singleton::questManager().questLog().extendExpiration(); }},
    {Store::AVATAR,
     [](const Item& item) {
         Singleton::service<AvatarsManager>().claimAvatarReward(item.name, AvatarsManager::Bought::Yes);
     },
     [](const Item& item) { return Singleton::service<AvatarsManager>().canUnlock(item.name); }},
    {Store::STICKER, [](const Item& item) { Singleton::stickerManager().getStickerDef(item.name)->unlock(); },
     [](const Item& item) {
         const StickerDef* sticker = Singleton::stickerManager().getStickerDef(item.name);
         return sticker && !sticker->isOwned();
     }},
    {Store::STICKER_PACK, givenByTheBuyer},
    {Store::HARD_LEVEL_RESPIN, givenByTheBuyer},
    {Store::EVENT_MYSTERY_BOX, givenByTheBuyer},
    {Store::REFRESH_SEASONAL_QUEST, givenByTheBuyer},
    {Store::LAST_RESORT_NORMAL, givenByTheBuyer},
    {Store::LAST_RESORT_AGGRO, givenByTheBuyer},
    {Store::LAST_RESORT_SOFT, givenByTheBuyer},
    {Store::LAST_COMPONENT_COMMON, givenByTheBuyer},
    {Store::LAST_COMPONENT_UNCOMMON, givenByTheBuyer},
    {Store::LAST_COMPONENT_RARE, givenByTheBuyer},
    {Store::FIRST_TRY_WIN_RETRY, givenByTheBuyer},
    {Store::KEEP_PLAYING_HEIST, givenByTheBuyer},
};

const Goods* goodsOf(const Item& item) {
    const auto found = std::ranges::find(GOODS, item.type, &Goods::type);
    return found == std::end(GOODS) ? nullptr : found;
}

int chargeFor(const Item& item) {
    return item.isForRealMoney() || !goodsOf(item) ? 0 : item.price();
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

// The helicopter's contents go with its price, which moves along a ladder. What the player was shown counts.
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
    const Goods* goods = goodsOf(item);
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
    if (const Goods* goods = goodsOf(item)) goods->give(item);
    return true;
}

}  // namespace game
