#include "features/store/platform/FulfilledTransactions.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateMapper.h"
#include "services/texts/TimeFormat.h"

namespace game {

// A second list of the transactions (id -> time), in the player's state, where the goods are too. If the
// device's disk cannot be written, the server's copy of that state restores the list and the goods.
static StateMapper noteBesideTheGoods() {
    return StateMapper("fulfilledPayments");
}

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
    const std::string id = transaction[ID].toString();
    noteBesideTheGoods().set({id}, TimeFormat::timestamp());
    _transactions.set(id, transaction);
    _handle.persist();
}

bool FulfilledTransactions::exists(std::string_view transactionId) const {
    return _transactions.has(transactionId) || !noteBesideTheGoods().get({transactionId}).isNothing();
}

void FulfilledTransactions::remove(std::string_view transactionId) {
    noteBesideTheGoods().set({transactionId}, {});
    if (_transactions.remove(transactionId)) _handle.persist();
}

void FulfilledTransactions::whenWritten(std::function<void()> then) {
    Singleton::gs().saveSoon();
    _handle.persist([then = std::move(then)](bool written) {
        if (written) then();
    });
}

void FulfilledTransactions::recover(std::string_view, int, const rt::Value& blob) {
    _transactions = blob.isObject() ? blob : rt::Value::object();
}

}  // namespace game
