#pragma once
#include "services/ServicesManager.h"

namespace game {

// Grants the coin packs of payments that were made on the web and that the backend confirms. Each payment is
// granted once, however often it is confirmed; what matches nothing in the store is kept for later.
class ConfirmedPayments : public IService {
public:
    static constexpr rt::Name NAME = "ConfirmedPayments";
    static constexpr rt::Message<rt::Value> PAYMENT_CONFIRMED{"VANTOR_FB_TRANS_COMPLETE"};  // {id, items}

    void injectDependencies(ServicesManager&) override;
    bool executeTransaction(const rt::Value& item);  // false when the store has no such pack
    void completePendingTransactions();              // once the catalogue is there

private:
    void onConfirmed(const rt::Value& payment);
    void complete(const rt::Value& payment);
};

}  // namespace game
