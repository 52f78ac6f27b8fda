#include "features/promotions/campaigns/CampaignActions.h"

#include "data/Log.h"
#include "features/level/MatchStarter.h"
#include "features/loading/LoadOverlay.h"
#include "features/notifications/PushNotificationPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/Rewards.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/store/BundlePurchase.h"
#include "features/store/Payments.h"
#include "features/store/PiggyBankManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/SubscriptionManager.h"
#include "services/BuildConfig.h"
#include "services/ScreenID.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/gs/core/Utils.h"
#include "services/player/LifeManager.h"
#include "services/player/StateMapper.h"
#include "services/player/User.h"
#include "services/worlds/UserUtil.h"

namespace game {

using rt::Value;
using Text = std::string_view;
using CampaignActions::Taken;

namespace {

constexpr rt::Logger LOG = rt::getLogger("crm");
constexpr Text SOURCE = "CRM", SAVINGS = "vessaSavings";
constexpr Text GIFTS[] = {"unlimited_double_rainbow",
                          "unlimited_extra_moves",
                          "unlimited_rainbow",
                          "coins",
                          StoreManager::BOOSTER,
                          StoreManager::PREGAME_BOOSTER,
                          StoreManager::UNLIMITED_BOOSTERS,
                          StoreManager::UNLIMITED_LIVES,
                          StoreManager::LIFE,
                          StoreManager::URANIUM};

bool reject(const char* why, const Value& what = {}) {
    LOG.error("%s%s", why, what.toString().c_str());
    return false;
}

std::optional<AbstractStoreObject> boosterOf(const Value& data) {
    return Singleton::storeManager().getStoreItem(data["subtype"].text(), data["powerup"].text());
}

// ---- valid? ----

bool rejectUnknown(const char* why, const Value& goods) {
    return reject(why, goods["subtype"].toString() + " " + goods["powerup"].toString());
}

bool isValidGift(const Value& gift) {
    const Value &amount = gift["amount"], &subtype = gift["subtype"];
    if (!amount.isNothing() && amount.toDouble() <= 0)
        return reject("Provided gift item amount is <= 0: ", amount);
    if (!std::ranges::count(GIFTS, subtype.text()))
        return reject("Provided gift item subtype not found: ", subtype);
    const bool isBooster = subtype == StoreManager::BOOSTER || subtype == StoreManager::PREGAME_BOOSTER;
    if (isBooster && !boosterOf(gift))
        return rejectUnknown("Provided booster item has not been found in game: ", gift);
    return true;
}

bool isValidAction(const Value& data) {
    const Text action = data["type"].text();
    if (action == "store.powerup" && !boosterOf(data))
        return rejectUnknown("Provided store item has not been found in game: ", data);
    if (action == "gift_items" && !isValidGift(data)) return false;
    if (action == "gift_multiple_items") {
        if (!data["items"].isArray()) return reject("Provided gift multiple items array not found");
        if (!std::ranges::all_of(data["items"].elements(), isValidGift)) return false;
    }
    const Value& level = data["level"];
    if (action == "level" && !level.isNothing() && !Singleton::user().hasLevel(level.toInt()))
        return reject("Provided level number has not been found in game: ", level);
    return true;
}

StateMapper owed() {
    return StateMapper("owedGifts");
}

std::string claimKey(Text campaignId) {
    return std::string("campaign/").append(campaignId);
}

// ---- gifts ----

RewardDef parseReward(const Value& entry) {
    const double amount = entry["amount"].toDouble(1);
    if (entry["type"] == Rewarder::REWARD_COMPONENT)
        return {.type = entry["type"].toString(),
                .name = entry["name"].toString(),
                .asset = entry["asset"].toString(),
                .amount = amount};
    for (const char* key : {"id", "type", "powerup", "subtype", "name"})
        if (entry.has(key)) return rewardNamed(entry[key].text(), amount);
    return {};
}

Rewards giftsIn(const Value& data) {
    Rewards gifts;
    const Value entries = data["items"].isArray() ? data["items"] : Value::array({data});
    for (const Value& entry : entries.elements())
        if (RewardDef gift = parseReward(entry); !gift.empty()) gifts.push_back(std::move(gift));
    return gifts;
}

// The campaign's popup names its gifts, so it only opens if the player has room for all of them.
bool fitsThePlayer(const Value& data) {
    if (data["type"] != "gift_items" && data["type"] != "gift_multiple_items") return true;
    return std::ranges::all_of(giftsIn(data), [](const RewardDef& gift) {
        const RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
        return rewards.canBeWon(gift) && rewards.whatFits(gift).size() == 1;
    });
}

void track(const Rewards& given, Text bundleId) {
    TrackingManager& tracking = Singleton::trackingManager();
    for (const RewardDef& reward : given) {
        const int amount = reward.wholeAmount();
        if (reward.type == Rewarder::REWARD_CURRENCY) {
            tracking.gameBonus(reward.name, amount, SOURCE, bundleId);
        } else if (reward.type == Rewarder::REWARD_LIFE) {
            tracking.gameBonus(reward.type, amount, SOURCE, bundleId);
        } else if (reward.type == Rewarder::REWARD_UNLIMITED_LIVES) {
            Singleton::popupFlowManager().setShown(PopupFlowManager::HAPPY_HOUR);
            tracking.gameBonusItem(reward.type, amount, SOURCE, bundleId);
        } else if (reward.type == Rewarder::REWARD_UNLIMITED_BOOSTER ||
                   reward.type == Rewarder::REWARD_PREGAME_BOOSTER ||
                   reward.type == Rewarder::REWARD_BOOSTER) {
            tracking.gameBonusItem(reward.name, amount, SOURCE, bundleId);
        }
    }
}

Rewards rewardGiftItem(const Taken& taken) {
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    const Rewards gifts = giftsIn(taken.data);
    Rewards given =
        taken.isOnceOnly
            ? rewards.claim(claimKey(taken.campaignId), gifts, SOURCE, Tracking::Off).value_or(Rewards())
            : rewards.claimRewards(gifts, SOURCE, Tracking::Off);
    std::erase_if(given, [](const RewardDef& reward) { return reward.empty(); });
    track(given, taken.campaignId);
    return given;
}

// ---- links into the game, and out of it ----

void openCoinStore(const Value&) {
    if (ScreenID::active() == ScreenID::MAIN_MAP_SCREEN)
        bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "store");
    else
        bus().send(NotificationType::STORE_POPUP_OPEN);
}

void startLevel(const Value& data) {
    const int level = data["level"].toInt();
    const bool isInAnother = ScreenID::active() == ScreenID::GAME_MAIN_SCREEN;
    if (Singleton::user().unlockedLevelId() < level || isInAnother) return;
    MatchStarter::standBefore(level);
    bus().send(NotificationType::REQUEST_START_GAME);
}

void driveToWorld(const Value& data) {
    const int world = data["world"].toInt();
    if (UserUtil::getEpisodeNum(Singleton::user().unlockedLevelId()) >= world)
        LoadOverlay::instance().loadActive(world);
}

void connect(const Value&) {
    if (Singleton::buildConfig().MOBILE_BUILD) rt::make<ConnectToFacebookPopup>(nullptr)->displayPopUp();
}

constexpr struct {
    Text type;
    void (*run)(const Value& data);
} ACTIONS[] = {
    {"store.coins", openCoinStore},
    {"facebook_connect", connect},
    {"refill_lives",
     [](const Value&) { Singleton::lifeManager().addALife(Singleton::lifeManager().maxNumLife()); }},
    {"web_url", [](const Value& data) { Singleton::openPage(data["link"].text()); }},
    {"settings", [](const Value&) { bus().send(NotificationType::DISPLAY_SETTINGS_SLIDEOUT); }},
    {"fire_trigger",
     [](const Value& data) {
         if (Singleton::networkAvailable())
             bus().send(NotificationType::CRM_DISPATCHER, data["trigger"].toString());
     }},
    {"inbox", [](const Value&) { bus().send(NotificationType::DISPLAY_MAIL_SLIDEOUT); }},
    {"level", startLevel},
    {"world", driveToWorld},
    {"push_optin",
     [](const Value&) {
         AskLocalNotificationsManager::registerPrompt(AskLocalNotificationsManager::Ask::Anyway);
     }},
    {"quests", [](const Value&) { bus().send(NotificationType::SHOW_QUESTS); }},
};

void buyBooster(const Value& data, rt::Function<void(bool)> finish) {
    std::optional<AbstractStoreObject> item = boosterOf(data);
    if (!item) return finish(false);
    item->amount = data["amount"].toInt(item->amount);
    item->costOverride = data["price"].toDouble(item->costOverride);
    Singleton::purchaseFlowManager().buy(*item, std::move(finish));
}

}  // namespace

bool CampaignActions::isValid(Text type, const Taken& offer) {
    if (offer.isOnceOnly && Singleton::rewardGeneralSystem().isClaimed(claimKey(offer.campaignId)))
        return false;
    if (type == "sale") return itemOf(offer.data).has_value();
    if (type != "map_badge" && type != "deep_link") return true;
    return isValidAction(offer.data) && fitsThePlayer(offer.data);
}

bool CampaignActions::isAGift(const Value& data) {
    constexpr Text GIFTS[] = {"gift_items", "gift_multiple_items", "refill_lives"};
    return std::ranges::count(GIFTS, data["type"].text()) > 0;
}

void CampaignActions::owe(const Taken& gift, const Value& receipt) {
    owed().set({gift.campaignId},
               Value::object({{"isOnceOnly", gift.isOnceOnly}, {"data", gift.data}, {"receipt", receipt}}));
    Singleton::gs().saveSoon();
}

std::vector<CampaignActions::OwedGift> CampaignActions::owedGifts() {
    std::vector<OwedGift> gifts;
    const Value list = owed().getRootObject();
    for (const auto& [campaign, saved] : list.members())
        if (isAGift(saved["data"]))
            gifts.push_back({{campaign, saved["isOnceOnly"].toBool(), saved["data"]}, saved["receipt"]});
    return gifts;
}

Rewards CampaignActions::carryOut(const Taken& taken, rt::Function<void(bool)> finish) {
    if (isAGift(taken.data)) owed().set({taken.campaignId}, {});
    const Text action = taken.data["type"].text();
    if (action == "store.powerup") {
        buyBooster(taken.data, std::move(finish));
        return {};
    }
    Singleton::gs().saveSoon();
    if (action == "gift_items" || action == "gift_multiple_items") {
        Rewards given = rewardGiftItem(taken);
        finish(true);
        return given;
    }
    finish(true);
    const auto* found = std::ranges::find(ACTIONS, action, [](const auto& known) { return known.type; });
    if (found != std::end(ACTIONS)) found->run(taken.data);
    return {};
}

std::optional<Rewards> CampaignActions::redeem(const Value& promo) {
    const std::string key = "promoCode/" + promo["code"].toString();
    std::optional<Rewards> given =
        Singleton::rewardGeneralSystem().claim(key, giftsIn(promo), SOURCE, Tracking::Off);
    if (given) track(*given, promo["group"].text());
    return given;
}

// ---- sales ----

static std::optional<CurrencyStoreObject> getCurrencyObjectBySku(Text wanted) {
    const std::string sku = gs::StringUtils::toLowerCase(wanted);
    for (const Text type : {StoreManager::CURRENCY, StoreManager::BUNDLE, StoreManager::SUBSCRIPTION}) {
        if (type == StoreManager::SUBSCRIPTION && Singleton::subscriptionManager().isSubscriptionActive())
            continue;
        for (const AbstractStoreObject& item : Singleton::storeManager().getStoreItems(type))
            if (item.isForRealMoney() && !sku.empty() && gs::StringUtils::toLowerCase(item.sku) == sku)
                return CurrencyStoreObject{item};
    }
    return std::nullopt;
}

std::optional<CurrencyStoreObject> CampaignActions::itemOf(const Value& sale) {
    std::optional<CurrencyStoreObject> item = getCurrencyObjectBySku(sale["package"].text());
    if (!item) return std::nullopt;
    const Value &coins = sale["coins"], &price = sale["price"];
    if (coins.toInt() > 0 && price.toDouble() > 0) {
        item->amount = coins.toInt();
        item->costOverride = price.toDouble();
        item->price_per_unit = price.toDouble() / coins.toInt();
    }
    if (item->name == SAVINGS) item->amount = Singleton::piggyBankManager().currentScore();

    const Value& contents = sale[sale["items"].isArray() ? "items" : "type"];
    if (!contents.isArray()) return item;
    item->type = StoreManager::BUNDLE;
    item->objects.clear();
    for (const Value& good : contents.elements())
        item->objects.push_back({.type = good["type"].toString(),
                                 .name = good["id"].toString(),
                                 .amount = good["amount"].toDouble()});
    return item;
}

void CampaignActions::sell(const Value& sale, const Value& receipt,
                           rt::Function<void(PaymentOutcome, const Rewards&)> answer) {
    if (!sale["package"].toBool()) reject("CRM event data is missing 'package' field.");
    const std::optional<CurrencyStoreObject> item = itemOf(sale);
    if (!item) return answer(PaymentOutcome::Refused, {});
    Rewards goods = goodsOf(*item);
    std::ranges::stable_partition(goods, [](const RewardDef& each) { return each.name == "coins"; });
    Payments::instance().request({.item = *item, .campaign = receipt},
                                 [goods = std::move(goods), answer = std::move(answer)](
                                     PaymentOutcome outcome) { answer(outcome, goods); });
}

Value CampaignActions::search(Text name, const Value& data) {
    for (const auto& [key, value] : data.members()) {
        if (key == name) return value;
        if (const Value found = search(name, value); !found.isNothing()) return found;
    }
    return {};
}

}  // namespace game
