#include "features/store/platform/FulfilledTransactions.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"

namespace game {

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

void FulfilledTransactions::clear() {
    _transactions = rt::Value::object();
    _handle.persist();
}

void FulfilledTransactions::recover(std::string_view, int, const rt::Value& blob) {
    _transactions = blob.isObject() ? blob : rt::Value::object();
}

}  // namespace game
