#pragma once
#include "runtime/core/Object.h"

namespace game {

class BaseUIBuilderPopup;
struct StoreEvent;

// What the player sees of every payment, from any button: a popup while it is open, and one for its end.
class PurchasePopupsFlow : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchasePopupsFlow";

    void init();  // listens to the store that is in use
    bool isWaitingForPayment() const { return _isWaiting; }

private:
    void onRequested();
    void onFulfilled(const StoreEvent&);
    void onFailed(const StoreEvent&);
    bool stopWaiting();  // whether it was waiting

    bool _isWaiting = false;
    rt::Value _granted;  // the item that the catalogue has just given
    rt::Weak<BaseUIBuilderPopup> _waitingPopup;
    rt::Scope _listening{*this};
};

}  // namespace game
