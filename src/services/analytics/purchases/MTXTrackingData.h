#pragma once
#include "data/Record.h"

namespace game {

// A purchase for real money, as the analytics record it.
struct MTXTrackingData {
    std::string productId;
    rt::Value productDetails;
    int quantity = 1;
    std::string responseCode, storeTransactionId;  // from the store, as proof of the purchase; never logged
    std::string loccountryCd, loccurrCd, loccurrVal;
    bool isAmazon = false;
    std::string facebookId;                       // not sent
    rt::Value extraValues = rt::Value::object();  // not sent

    enum class Store { OfThePlatform, Amazon };
    // Throws an APIError for a transaction that does not fit the platform.
    static MTXTrackingData createWithTransaction(const rt::Value& transaction, Store = Store::OfThePlatform);
    void setQuantity(int);  // throws an APIError below 1

    static const rt::FieldList& fields();
};

}  // namespace game
