#pragma once
#include "services/ServicesManager.h"

namespace game {

// Grants the coin packs that were paid for on the web, once the backend confirms them. Each payment is
// granted once, however often it is confirmed. Payments for packs that the store does not know are kept for
// later.
class ConfirmedPayments : public IService {
public:
    static constexpr rt::Name NAME = "ConfirmedPayments";
    static constexpr rt::Message<rt::Value> PAYMENT_CONFIRMED{"VANTOR_FB_TRANS_COMPLETE"};  // {id, items}

    void injectDependencies(ServicesManager&) override;
    bool executeTransaction(const rt::Value& item);  // false when the store has no such pack
    void completePendingTransactions();              // call once the catalogue is loaded

private:
    void onConfirmed(const rt::Value& payment);
    void complete(const rt::Value& payment);
};

}  // namespace game
