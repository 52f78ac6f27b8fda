#include "features/store/OfferConditionsManager.h"

#include "features/store/StoreManager.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

#include <cmath>

namespace game {
namespace {

const SavedMembers HELICOPTER{"features.ZivuzodeduSale", {{"offerData", Take::Offered}}};

using rt::Value;

template <class T> const T& nearest(const std::vector<T>& list, int index) {
    return list[std::size_t(std::clamp(index, 0, int(list.size()) - 1))];
}

std::optional<double> costOfLastPurchase(const std::vector<std::string>& skus) {
    const std::string* last = nullptr;
    double lastTime = 0;
    for (const std::string& sku : skus) {
        const double time = Singleton::user().getPurchaseData(sku)["last_purchase_ut"].toDouble();
        if (time <= lastTime) continue;
        last = &sku;
        lastTime = time;
    }
    const auto item = last ? Singleton::storeManager().getStoreObjectBySku(*last) : std::nullopt;
    return item ? std::optional(item->cost()) : std::nullopt;
}

// Compares whole dollars. Of two equally near prices the higher one wins.
int priceNearest(double paid, const std::vector<ZivuzodeduPriceDef>& prices) {
    double shortfall = 0;
    for (int index = 0; index < std::ssize(prices); ++index) {
        const double cost = nearest(prices, index).storeObject().cost();
        const double distance = std::floor(std::abs(cost - paid) + 0.5);
        if (cost > paid) return distance <= shortfall ? index : std::max(index - 1, 0);
        shortfall = distance;
    }
    return int(prices.size()) - 1;
}

}  // namespace

// ---- the document ----

const rt::FieldList& ZivuzodeduDiscountDef::fields() {
    using Def = ZivuzodeduDiscountDef;
    static const rt::FieldList list{
        {"enabled", &Def::enabled}, {"amount", &Def::amount}, {"rewards", &Def::rewards}};
    return list;
}

const rt::FieldList& ZivuzodeduPriceDef::fields() {
    using Def = ZivuzodeduPriceDef;
    static const rt::FieldList list{{"enabled", &Def::enabled},
                                    {"sku", &Def::sku},
                                    {"states", &Def::states},
                                    {"payerStates", &Def::payerStates},
                                    {"discounts", &Def::discounts}};
    return list;
}

void ZivuzodeduPriceDef::afterRead(const Value&) {
    std::erase_if(discounts, [](const ZivuzodeduDiscountDef& discount) { return !discount.enabled; });
}

CurrencyStoreObject ZivuzodeduPriceDef::storeObject() const {
    const auto item = Singleton::storeManager().getStoreObject(sku);
    return item && item->type == StoreManager::BUNDLE ? *item : CurrencyStoreObject();
}

const rt::FieldList& OfferStateDef::fields() {
    static const rt::FieldList list{{"approachToLastPrice", &OfferStateDef::approachToLastPrice},
                                    {"defaultPrice", &OfferStateDef::defaultPrice},
                                    {"defaultDiscount", &OfferStateDef::defaultDiscount},
                                    {"prices", &OfferStateDef::prices}};
    return list;
}

void OfferStateDef::afterRead(const Value&) {
    std::erase_if(prices,
                  [](const ZivuzodeduPriceDef& price) { return !price.enabled || price.discounts.empty(); });
}

Config<OfferStateConfigVO> OfferStateConfigVO::get() {
    return BootstrapConfig::getConfig<OfferStateConfigVO>("OfferStatesConfig");
}

const rt::FieldList& OfferConditionsManager::Position::fields() {
    static const rt::FieldList list{{"currentStateIndex", &Position::currentStateIndex},
                                    {"currentPayerStateIndex", &Position::currentPayerStateIndex},
                                    {"offerPayed", &Position::offerPayed},
                                    {"priceIndex", &Position::priceIndex},
                                    {"discountIndex", &Position::discountIndex},
                                    {"currentState", &Position::currentState}};
    return list;
}

// ---- the first position ----

OfferConditionsManager::OfferConditionsManager(std::string_view offerName) : _offerName(offerName) {
    const Config<OfferStateConfigVO> config = OfferStateConfigVO::get();
    if (const auto found = config->offers.find(_offerName); found != config->offers.end())
        _offer = found->second;
}

void OfferConditionsManager::initData(const Value& saved) {
    if (saved.isObject()) return rt::fromValue(saved, _position);
    _position = {.priceIndex = _offer.defaultPrice, .discountIndex = _offer.defaultDiscount};
    approachLastPrice();
    save();
}

void OfferConditionsManager::approachLastPrice() {
    const std::optional<double> paid = costOfLastPurchase(_offer.approachToLastPrice);
    if (!paid || _offer.prices.empty()) return;
    const double usualDiscount = currentDiscount().amount;
    _position.priceIndex = priceNearest(*paid, _offer.prices);
    for (int index = 0; index <= lastDiscount(); ++index) {
        if (nearest(currentPrice().discounts, index).amount > usualDiscount) break;
        _position.discountIndex = index;
    }
}

// ---- steps ----

void OfferConditionsManager::calculateNextState() {
    if (_offer.prices.empty()) return;
    const ZivuzodeduPriceDef& price = currentPrice();
    Position& at = _position;
    if (std::exchange(at.offerPayed, false)) {
        at.currentState = PAYER_STATE;
        at.currentStateIndex = at.currentPayerStateIndex = 0;
    } else if (at.currentState != PAYER_STATE) {
        if (++at.currentStateIndex >= std::ssize(price.states)) at.currentStateIndex = 0;
    } else if (++at.currentPayerStateIndex >= std::ssize(price.payerStates)) {
        at.currentPayerStateIndex = 0;
        at.currentState = NORMAL_STATE;
    }
    at.currentState == PAYER_STATE ? apply(price.payerStates, at.currentPayerStateIndex)
                                   : apply(price.states, at.currentStateIndex);
    save();
}

void OfferConditionsManager::apply(const std::vector<std::string>& letters, int index) {
    if (index < 0 || index >= std::ssize(letters)) return;
    const std::string& letter = nearest(letters, index);
    if (letter == "PU" || letter == "PD") return changePrice(letter == "PU" ? 1 : -1);
    if (letter != "U" && letter != "D") return;

    int& discount = _position.discountIndex;
    discount += letter == "D" ? 1 : -1;
    if (letter == "U" && discount < 0) {
        changePrice(1);
        discount = lastDiscount();
    } else if (letter == "D" && discount > lastDiscount()) {
        changePrice(-1);
        discount = 0;
    }
    discount = std::clamp(discount, 0, lastDiscount());
}

// If there is no dearer price, "PU" selects the smallest discount instead. If there is no cheaper price, "PD"
// selects the largest. For "U" and "D", `apply` chooses the discount afterwards.
void OfferConditionsManager::changePrice(int by) {
    const int wanted = _position.priceIndex + by, dearest = int(_offer.prices.size()) - 1;
    _position.priceIndex = std::clamp(wanted, 0, dearest);
    if (by > 0 && wanted > dearest) _position.discountIndex = 0;
    if (by < 0 && wanted < 0) _position.discountIndex = lastDiscount();
}

void OfferConditionsManager::save() const {
    Singleton::user().setFeatureData(_offerName, UserData::DM_OFFER_DATA, offerData());
}

// ---- what is on offer ----

const ZivuzodeduPriceDef& OfferConditionsManager::currentPrice() const {
    return nearest(_offer.prices, currentPriceIndex());
}

const ZivuzodeduDiscountDef& OfferConditionsManager::currentDiscount() const {
    return nearest(currentPrice().discounts, currentDiscountIndex());
}

std::optional<CurrencyStoreObject> OfferConditionsManager::getStoreObjectBasedOnData() const {
    if (_offer.prices.empty()) return std::nullopt;
    CurrencyStoreObject item = currentPrice().storeObject();
    if (item.sku.empty()) return std::nullopt;

    const Rewards rewards = parseGSRewards(currentDiscount().rewards);
    item.rewards = rt::writeRecord(rewards);
    item.discountAmount = int(currentDiscount().amount);
    item.objects.clear();
    for (const RewardDef& reward : rewards)
        item.objects.push_back({reward.type == "currency" ? reward.name : reward.type, reward.name,
                                reward.amount, reward.asset});
    return item;
}

Value OfferConditionsManager::getTrackingData() const {
    const std::optional<CurrencyStoreObject> item = getStoreObjectBasedOnData();
    if (!item) return {};
    return Value::object({{"sku", item->sku}, {"price", item->cost()}, {"discount", item->discountAmount}});
}

}  // namespace game
