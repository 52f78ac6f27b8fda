#include "features/store/platform/FulfilledTransactions.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"

namespace game {

static const DeviceMoments PAYMENTS{"com.fernlight.match.controller.StorePersistence", {{"*", When::Noted}}};

std::string IStorePersistence::idOf(const rt::Value& product) {
    const rt::Value& transaction = product["transaction"];
    if (transaction["vendor"] == "fake") return {};
    if (transaction.has(ID)) return transaction[ID].toString();
    const std::string token = transaction["_purchaseToken"].toString(product["purchaseToken"].text());
    return token.empty() ? token : product["productIdentifier"].toString().append(":").append(token);
}

void FulfilledTransactions::build() {
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void FulfilledTransactions::save(const rt::Value& transaction) {
    _transactions.set(transaction[ID].toString(), transaction);
    _handle.persist();
}

void FulfilledTransactions::remove(std::string_view transactionId) {
    if (_transactions.remove(transactionId)) _handle.persist();
}

void FulfilledTransactions::whenWritten(std::function<void()> then) {
    Singleton::gs().saveSoon();
    _handle.persist([then = std::move(then)](bool written) {
        if (written) then();
    });
}

void FulfilledTransactions::clear() {
    _transactions = rt::Value::object();
    _handle.persist();
}

void FulfilledTransactions::recover(std::string_view, int, const rt::Value& blob) {
    _transactions = blob.isObject() ? blob : rt::Value::object();
}

}  // namespace game
