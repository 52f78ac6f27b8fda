// What the game sends to the phone's billing, and what it receives. Received products and transactions
// stay documents (rt::Value), because they are saved and reported unchanged.
#pragma once
#include "data/Value.h"
#include "runtime/core/Message.h"

namespace game {

class StoreKitProduct {
public:
    using Text = std::string_view;
    static constexpr Text CONSUMABLE = "0", NON_CONSUMABLE = "1", SUBSCRIPTION = "2";
    static constexpr Text VENDOR_APPLE = "APPLE", VENDOR_GOOGLE = "GOOGLE", VENDOR_AMAZON = "AMAZON";

    explicit StoreKitProduct(Text identifier, Text type = CONSUMABLE);  // throws std::invalid_argument
    const std::string& definition() const { return _definition; }

private:
    std::string _definition;
};

struct StoreKitEvent {
    using Type = rt::Message<StoreKitEvent>;
    static constexpr Type INITIALIZE_SUCCESS{"OnInitializeSuccess"}, INITIALIZE_FAIL{"OnInitializeFail"};
    static constexpr Type PURCHASE_SUCCESS{"OnPurchaseSuccess"}, PURCHASE_FAIL{"OnPurchaseFail"};
    static constexpr Type PURCHASE_DEFERRED{"OnPurchaseDeferred"}, PENDING_PURCHASE{"OnPendingPurchase"};
    static constexpr Type RESTORE_SUCCESS{"OnPurchasesRestoreSuccess"},
        RESTORE_FAIL{"OnPurchasesRestoreFail"};
    static constexpr Type CONSUME_SUCCESS{"OnConsumeSuccess"}, CONSUME_FAIL{"OnConsumeFail"};
    static constexpr Type OPEN_STORE{"OnOpenStore"}, PURCHASE_FROM_STORE{"OnPurchaseFromStore"};
    static constexpr Type SUBSCRIPTION_CHECKED{"OnSubscriptionChecked"}, ERROR{"OnError"};

    using Code = std::string_view;
    static constexpr Code ERROR_CD_UNKNOWN = "0";
    static constexpr Code ERROR_CD_PURCHASING_UNAVAILABLE = "1";
    static constexpr Code ERROR_CD_EXISTING_PURCHASE_PENDING = "2";
    static constexpr Code ERROR_CD_PRODUCT_UNAVAILABLE = "3";
    static constexpr Code ERROR_CD_SIGNATURE_INVALID = "4";
    static constexpr Code ERROR_CD_USER_CANCELLED = "5";
    static constexpr Code ERROR_CD_PAYMENT_DECLINED = "6";
    static constexpr Code ERROR_CD_NETWORK = "7";
    static constexpr Code ERROR_CD_LOGIN = "8";
    static constexpr Code ERROR_CD_ALREADY_ACKNOWLEDGED = "9";
    static constexpr Code ERROR_CD_PAYMENT_PENDING = "10";
    static constexpr Code ERROR_CD_NOT_INITIALIZED = "11";

    std::string type;
    // INITIALIZE_SUCCESS has a list of all products. Every other event has one product, or an empty record.
    rt::Value data = rt::Value::object();
    std::string error;
    std::string errorCode{ERROR_CD_UNKNOWN};
    bool subscriptionStatus = false;
    rt::Value analyticsParams;

    bool is(const Type& other) const { return type == other.name.text(); }
    std::string stringify() const;
};

// Converts the extension's objects to the records that the game has always used.
namespace StoreKitLegacy {
rt::Value toLegacyProducts(const rt::Value& list);  // by identifier
rt::Value toLegacyProduct(const rt::Value& product);
rt::Value toLegacyReceipt(const rt::Value& product);  // throws a LoadError if the receipt is not JSON
}  // namespace StoreKitLegacy

}  // namespace game
