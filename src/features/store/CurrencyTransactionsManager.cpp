#include "features/store/CurrencyTransactionsManager.h"

#include "services/ServicesManager.h"
#include "services/gs/GS.h"

namespace game {

CurrencyTransactionsManager& CurrencyTransactionsManager::instance() {
    return Singleton::service<CurrencyTransactionsManager>();
}

void CurrencyTransactionsManager::build() {
    Object::build();
    recover({}, 0, {});
    _handle = Singleton::gs().persistence().registerObject(*this);
}

void CurrencyTransactionsManager::recover(std::string_view, int, const rt::Value& blob) {
    for (const std::string_view part : {GRANTED, PENDING})
        _record.set(part, blob[part].isObject() ? blob[part] : rt::Value::object());
}

void CurrencyTransactionsManager::change(rt::Value::Keys path, rt::Value value) {
    if (_record.at(path) == value) return;
    _record.set(path, std::move(value));
    _handle.persist();
}

}  // namespace game
