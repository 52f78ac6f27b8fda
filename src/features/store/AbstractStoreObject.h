#pragma once
#include "data/Record.h"
#include "runtime/core/Function.h"

#include <functional>

namespace game {

// Something that the game sells. Items are values: to sell another amount or price, change a copy and buy
// that. The catalogue stays as it was loaded.
struct AbstractStoreObject {
    struct Content {
        std::string type, name;
        double amount = 0;
        std::optional<std::string> asset, assetOverride;  // if neither is set: the asset of reward `name`
        static const rt::FieldList& fields();
    };

    std::string type, name, display_name;
    double price_per_unit = 0;
    std::string currency_type = "coins";  // the currency of the price; "dollars" is real money
    int amount = 0;                       // for unlimited hearts and boosters: their time in milliseconds
    std::string description, asset;
    std::string sku;       // "com.vantor.hollowmere.<short name>"
    rt::Value variations;  // {numFails: [price after the first failure, after the second ...]}
    double currentVariation = 0;
    rt::Value rewards;        // {moves, boosters} for continuing a level; a list in the helicopter's offer
    double costOverride = 0;  // the whole price, unless 0
    bool visible = false;
    std::vector<Content> objects;  // contents of a bundle or a subscription
    bool grantsUnlimitedLives = false;
    std::string source;
    bool fromAd = false;     // given for a video: sends no "storeBuy"
    int discountAmount = 0;  // percent
    std::string typeVariant;
    bool suppressCoinStore = false;  // opens no store if the player cannot pay
    std::string freeTrialDuration = "0";
    double startTime = -1, endTime = -1;  // milliseconds since 1970; -1: none

    bool enabled() const;
    double cost() const { return costOverride != 0 ? costOverride : price_per_unit * amount; }
    int price() const;  // in a game currency: `cost`, rounded, as the player sees and pays it
    bool isPriceIncreased() const { return currentVariation != 0 && currentVariation > price_per_unit; }
    bool isForRealMoney() const;
    std::string_view shortName() const;                     // the fourth part of its sku
    std::string getFormatCurrency(double price = 0) const;  // 0: the item's own cost
    std::string getFormatCurrencyWithDiscount(double price = 0) const;

    struct Purchase {
        double buyCostOverride = 0;  // for this purchase only
        rt::Value mtxValues, transactionData;
    };
    // Takes the price and gives the goods, or does neither. It opens no store; see PurchaseFlowManager.
    [[nodiscard]] bool buy(const Purchase&) const;
    [[nodiscard]] bool buy() const { return buy({}); }

    rt::Value toJSONObject() const { return rt::writeRecord(*this); }
    static const rt::FieldList& fields();
};

enum class PaymentOutcome {
    Paid,  // the price is paid, and the goods are given
    Refused,
    Cancelled,
    Unknown,  // still pending: if it is paid later, the goods are given, but the callback is not called again
};

// An item for real money.
struct CurrencyStoreObject : AbstractStoreObject {
    // Sells exactly this copy, whatever the catalogue's price; see Payments.h. The callback runs once.
    void requestPayment(rt::Function<void(PaymentOutcome)> = nullptr) const;
    // Gives the goods. Call it only after the payment.
    void buy(rt::Value mtxValues = {}, rt::Value transactionData = {}) const;
};

struct LifeStoreObject : AbstractStoreObject {
    static int getAmountToMax();
};

// A record of "StoreConfig", as in the file.
struct StoreObjectDef : AbstractStoreObject {
    std::string bundle_id;

    std::string platformSku() const;  // in lower case on Android
    static const rt::FieldList& fields();
};

}  // namespace game
