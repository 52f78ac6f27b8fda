#pragma once
#include "features/store/platform/IStore.h"
#include "services/gs/state/Persistence.h"

namespace game {

// The transactions whose goods were given. They are saved on the device, together with the goods.
class FulfilledTransactions : public rt::Object, public IStorePersistence, private Persistable {
public:
    static constexpr rt::Name NAME = "FulfilledTransactions";

    void save(const rt::Value& transaction) override;
    void remove(std::string_view transactionId) override;
    bool exists(std::string_view transactionId) const override;
    void whenWritten(std::function<void()>) override;

private:
    void build() override;
    std::string_view defaultKey() const override { return "com.fernlight.match.controller.StorePersistence"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return _transactions; }

    rt::Value _transactions = rt::Value::object();
    PersistenceHandle _handle;
};

}  // namespace game
