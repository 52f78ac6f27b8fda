// The helicopter's ladder
//
// The offer has prices, cheapest first, and each price has discounts, smallest first. Each time the offer is
// shown again, the next letter in the price's `states` decides what changes: "D" gives the next larger
// discount or, after the largest, a lower price. "U" does the opposite. "PD" lowers the price, "PU" raises
// it, and "S" changes nothing. After a purchase the offer goes once through the letters in `payerStates`,
// then back to `states`. A manager lives for one showing; the position is in the player's state.
#pragma once
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct ZivuzodeduDiscountDef {
    bool enabled = false;
    double amount = 0;  // percent
    rt::Value rewards;

    static const rt::FieldList& fields();
};

struct ZivuzodeduPriceDef {
    bool enabled = false;
    std::string sku;  // of a bundle
    std::vector<std::string> states, payerStates;
    std::vector<ZivuzodeduDiscountDef> discounts;

    CurrencyStoreObject storeObject() const;  // empty if the catalogue has no such bundle
    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);
};

struct OfferStateDef {
    // Skus. The offer starts at the price nearest to what the player last paid for one of these.
    std::vector<std::string> approachToLastPrice;
    int defaultPrice = 0, defaultDiscount = 0;
    std::vector<ZivuzodeduPriceDef> prices;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&);
};

// "OfferStatesConfig"
struct OfferStateConfigVO {
    static Config<OfferStateConfigVO> get();
    std::map<std::string, OfferStateDef> offers;
};
using GenericOfferStateConfig = OfferStateConfigVO;

inline void fromValue(const rt::Value& document, OfferStateConfigVO& config) {
    rt::fromValue(document, config.offers);
}

class OfferConditionsManager {
public:
    static constexpr std::string_view NORMAL_STATE = "normalState", PAYER_STATE = "payerState";

    struct Position {
        int currentStateIndex = 0, currentPayerStateIndex = 0;
        bool offerPayed = false;
        int priceIndex = 0, discountIndex = 0;  // an index beyond its list means the last entry
        std::string currentState{NORMAL_STATE};

        static const rt::FieldList& fields();
    };

    explicit OfferConditionsManager(std::string_view offerName);

    void initData(const rt::Value& saved);  // if `saved` is empty, chooses the first position and saves it
    void calculateNextState();

    std::optional<CurrencyStoreObject> getStoreObjectBasedOnData() const;  // empty if nothing can be sold
    rt::Value getTrackingData() const;

    const Position& position() const { return _position; }
    int currentPriceIndex() const { return _position.priceIndex; }
    int currentDiscountIndex() const { return _position.discountIndex; }
    rt::Value offerData() const { return rt::writeRecord(_position); }
    void setCurrentState(std::string_view state) { _position.currentState = state; }
    // Call currentPrice and currentDiscount only if the offer has prices.
    const ZivuzodeduPriceDef& currentPrice() const;
    const ZivuzodeduDiscountDef& currentDiscount() const;

private:
    void approachLastPrice();
    void apply(const std::vector<std::string>& letters, int index);
    void changePrice(int by);
    int lastDiscount() const { return int(currentPrice().discounts.size()) - 1; }
    void save() const;

    std::string _offerName;
    OfferStateDef _offer;
    Position _position;
};

}  // namespace game
