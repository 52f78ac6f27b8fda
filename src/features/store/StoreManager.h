// The catalogue, and the one place where a purchase becomes goods
//
// "StoreConfig" and "CascadeSalesStoreConfig" are read once at each start, before the server's configuration
// arrives: a changed price appears one start later. So read neither of them anywhere else. Every purchase,
// for coins or for money, ends in `execute`, which takes the price and gives the goods together, so that one
// save holds both. StoreGoods.h defines what each type of item gives. Features sell through
// PurchaseFlowManager for a game currency, and through Payments for real money.
#pragma once
#include "data/Log.h"
#include "features/store/AbstractStoreObject.h"
#include "runtime/core/Object.h"

#include <map>

namespace game {

struct StoreEvent;
class FulfilledTransactions;

class StoreManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreManager";
    static constexpr rt::Logger iapAuditLogger = rt::getLogger("audit.iap");
    using Text = std::string_view;

    void init();  // reads the catalogue again and starts the platform's store

    const std::optional<LifeStoreObject>& life() const { return catalogue().life; }
    const std::vector<AbstractStoreObject>& getStoreItems(Text type) const;
    std::optional<AbstractStoreObject> getStoreItem(Text type, Text name) const;
    std::optional<AbstractStoreObject> getStoreObjectBySku(Text sku) const;
    std::optional<CurrencyStoreObject> getStoreObject(Text sku) const;          // only items for real money
    const rt::Value& cascadeSales() const { return catalogue().cascadeSales; }  // the document, gifts too
    std::optional<CurrencyStoreObject> getCascadeSale(Text name) const;         // none for a gift
    bool isCascadeSaleNew(Text name) const;                                     // sold from the next start on
    static std::string getFormatCurrency(const AbstractStoreObject&);
    static bool isTrackedCurrency(Text type) { return type == URANIUM || type == HEIST_BAG || type == STARS; }

    static bool canExecute(const AbstractStoreObject&);  // the player can pay, and the goods can be given
    [[nodiscard]] static bool execute(const AbstractStoreObject&);

    // A payment that is reported on the title screen waits until the player has left it. A transaction that
    // was granted before is ignored.
    void onPurchaseSuccess(const StoreEvent&);
    void grantHeldPurchases();

    // ---- types of items, currencies, and kinds of rows ----
    static constexpr Text DOLLARS = "dollars";
    static constexpr Text BOOSTER = "booster";
    static constexpr Text PREGAME_BOOSTER = "pregame_booster";
    static constexpr Text POSTGAME_BOOSTER = "postgame_booster";
    static constexpr Text LIFE = "life";
    static constexpr Text CURRENCY = "currency";
    static constexpr Text BUNDLE = "bundle";
    static constexpr Text SUBSCRIPTION = "subscription";
    static constexpr Text CRM = "crm";
    static constexpr Text ZIVUZODEDU = "zivuzodedu";
    static constexpr Text CASCADE_SALE = "cascade_sale";
    static constexpr Text QUEST_EXTENSION = "quest_extension";
    static constexpr Text KEYS = "keys";
    static constexpr Text UNLIMITED_LIVES = "unlimited_lives";
    static constexpr Text UNLIMITED_BOOSTERS = "unlimited_booster";
    static constexpr Text EXTEND_LIVES_CAP = "extend_lives_cap";
    static constexpr Text LIVES_RENEWAL_TIMER = "lives_renewal_timer";
    static constexpr Text HARD_LEVEL_RESPIN = "hard_level_respin";
    static constexpr Text EVENT_MYSTERY_BOX = "event_mystery_box";
    static constexpr Text COINS = "coins";
    static constexpr Text URANIUM = "uranium";
    static constexpr Text TRUCK = "truck";
    static constexpr Text COAL = "coal";
    static constexpr Text VESSA_COINS = "vessa_coins";
    static constexpr Text HEIST_BAG = "heist_bag";
    static constexpr Text STARS = "stars";
    static constexpr Text PEARLS = "pearls";
    static constexpr Text SEASONAL_TOKEN = "seasonal_token";
    static constexpr Text STICKER = "sticker";
    static constexpr Text STICKER_PACK = "stickerpack";
    static constexpr Text REFRESH_SEASONAL_QUEST = "refreshSeasonalQuest";
    static constexpr Text LAST_RESORT_NORMAL = "lastResortNormal";
    static constexpr Text LAST_RESORT_AGGRO = "lastResortAggro";
    static constexpr Text LAST_RESORT_SOFT = "lastResortSoft";
    static constexpr Text LAST_COMPONENT_COMMON = "lastComponentCommon";
    static constexpr Text LAST_COMPONENT_UNCOMMON = "lastComponentUncommon";
    static constexpr Text LAST_COMPONENT_RARE = "lastComponentRare";
    static constexpr Text FIRST_TRY_WIN_RETRY = "firstTryWinRetry";
    static constexpr Text HEART_BACK_LIFE = "heartBackLife";
    static constexpr Text KEEP_PLAYING_HEIST = "keep_playing_heist";
    static constexpr Text WHEEL = "wheel";
    static constexpr Text WEEKEND_LEAGUE_KEY = "weekend_league_key";
    static constexpr Text QUEST_BOOST = "questBoost";
    static constexpr Text AVATAR = "avatar";
    static constexpr Text DAILY_QUEST_EXTEND_EXPIRED = "dailyQuestExtendExpired";
    static constexpr Text NARRATIVE = "narrative";
    static constexpr Text HEADER = "header";
    static constexpr Text URANIUM_AD = "uranium_ad";
    static constexpr Text FREE_BOX = "freeBox";
    static constexpr Text FREE_BOX_ID = "mbox_freebox";
    static constexpr Text FREE_BOX_TIMER_ID = "give_free";
    static constexpr Text USER_STATE_VIP = "vip";
    static constexpr Text STORE_VARIANT_CONTROL = "control";
    static constexpr Text STORE_VARIANT_EXPANDED = "expanded";

private:
    struct Catalogue {
        std::optional<LifeStoreObject> life;
        std::map<std::string, std::vector<AbstractStoreObject>, std::less<>> byType;
        std::vector<CurrencyStoreObject> forRealMoney;
        rt::Value cascadeSales;

        static Catalogue read();
        void add(AbstractStoreObject);
    };
    const Catalogue& catalogue() const;  // loot tables may call it before `init`
    void fulfil(const rt::Value& product);

    mutable std::optional<Catalogue> _catalogue;
    rt::Ref<FulfilledTransactions> _transactions;
    std::vector<rt::Value> _held;
};

}  // namespace game
