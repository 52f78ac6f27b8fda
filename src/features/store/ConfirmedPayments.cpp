#include "features/store/ConfirmedPayments.h"

#include "features/store/CurrencyTransactionsManager.h"
#include "features/store/StoreManager.h"
#include "services/gs/GS.h"

#include <cctype>

namespace game {
namespace {

bool sameButForCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(
        a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

}  // namespace

void ConfirmedPayments::injectDependencies(ServicesManager&) {
    on(Singleton::gs().serverEvents(), PAYMENT_CONFIRMED,
       [this](const rt::Value& payment) { onConfirmed(payment); });
}

void ConfirmedPayments::onConfirmed(const rt::Value& payment) {
    const bool isKnown = CurrencyTransactionsManager::instance().hasTransaction(payment["id"].toString());
    if (!isKnown && !payment["items"].empty()) complete(payment);
}

void ConfirmedPayments::completePendingTransactions() {
    const rt::Value pending = CurrencyTransactionsManager::instance().pendingTransactions();
    for (const auto& [id, payment] : pending.members()) complete(payment);
}

void ConfirmedPayments::complete(const rt::Value& payment) {
    auto& transactions = CurrencyTransactionsManager::instance();
    const std::string id = payment["id"].toString();
    rt::Value unmatched = rt::Value::array();
    Singleton::gs().saveSoon();
    for (const rt::Value& item : payment["items"].elements())
        if (!executeTransaction(item)) unmatched.add(item);

    if (unmatched.size() < payment["items"].size()) transactions.addTransaction(id);
    if (unmatched.empty()) return transactions.removePendingTransaction(id);
    transactions.addPendingTransaction(id, rt::Value(payment).set("items", unmatched));
}

bool ConfirmedPayments::executeTransaction(const rt::Value& item) {
    const std::string_view product = item["product"].text();
    const std::string_view pack = product.substr(product.rfind('/') + 1);
    if (pack.empty()) return false;

    for (const AbstractStoreObject& offer : Singleton::storeManager().getStoreItems("currency")) {
        if (!sameButForCase(offer.shortName(), pack)) continue;
        CurrencyStoreObject{offer}.buy();
        return true;
    }
    return false;
}

}  // namespace game
