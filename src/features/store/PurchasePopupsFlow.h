#pragma once
#include "runtime/core/Object.h"

namespace game {

class BaseUIBuilderPopup;
struct StoreEvent;

// Popups for every payment, whichever button started it: one while it is pending, and one with the result.
class PurchasePopupsFlow : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchasePopupsFlow";

    void init();  // listens to the store that is in use
    bool isWaitingForPayment() const { return _isWaiting; }

private:
    void onRequested();
    void onFulfilled(const StoreEvent&);
    void onFailed(const StoreEvent&);
    bool stopWaiting();  // returns whether a payment was pending

    bool _isWaiting = false;
    rt::Value _granted;  // the item that StoreManager has just given
    rt::Weak<BaseUIBuilderPopup> _waitingPopup;
    rt::Scope _listening{*this};
};

}  // namespace game
