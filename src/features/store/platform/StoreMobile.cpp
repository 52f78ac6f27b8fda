#include "features/store/platform/StoreMobile.h"

#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/device/HostMachine.h"
#include "services/device/billing/StoreKit.h"
#include "services/device/bridge/TryNative.h"

namespace game {

using Billing = StoreKitEvent;

void StoreMobile::build() {
    ConsumingStore::build();
    const auto startAgain = [this] {
        if (!_enabled) init();
    };
    on(HostMachine::instance(), HostMachine::NETWORK_CHANGE, startAgain);
    on(bus(), NotificationType::ACTIVATE, startAgain);

    StoreKit& kit = StoreKit::instance();
    on(kit, Billing::INITIALIZE_SUCCESS, [this](const Billing& event) {
        _enabled = true;
        _nativeProducts = event.data;
        dispatchEventWith(StoreEvent::INIT_SUCCESS);
    });
    on(kit, Billing::INITIALIZE_FAIL, [this] { dispatchEventWith(StoreEvent::INIT_FAIL); });
    on(kit, Billing::PURCHASE_SUCCESS, [this](const Billing& event) { onPaid(event.data); });
    on(kit, Billing::PENDING_PURCHASE, [this](const Billing& event) { hold(event.data); });
    on(kit, Billing::PURCHASE_DEFERRED,
       [this](const Billing& event) { dispatchEventWith(StoreEvent::PURCHASE_DEFERRED, event.data); });
    on(kit, Billing::PURCHASE_FAIL, [this](const Billing& event) {
        const bool isOnItsWay = event.errorCode == Billing::ERROR_CD_EXISTING_PURCHASE_PENDING;
        send(StoreEvent::PURCHASE_FAILED, {.product = event.data,
                                           .cancelled = event.errorCode == Billing::ERROR_CD_USER_CANCELLED,
                                           .alreadyOrdered = isOnItsWay});
    });
    on(kit, Billing::CONSUME_SUCCESS, [this](const Billing& event) { onConsumed(event.data); });
    on(kit, Billing::RESTORE_SUCCESS, [this] { dispatchEventWith(StoreEvent::RESTORE_SUCCESS); });
    on(kit, Billing::RESTORE_FAIL, [this] { dispatchEventWith(StoreEvent::RESTORE_FAIL); });
}

void StoreMobile::init() {
    std::vector<StoreKitProduct> definitions;
    for (const auto& [sku, type] : _products) definitions.emplace_back(sku, type);
    if (!tryNative([&] { StoreKit::init(definitions, {.purchases = false, .pendingPurchases = false}); }))
        dispatchEventWith(StoreEvent::INIT_FAIL);
}

void StoreMobile::purchase(std::string_view sku) {
    if (_enabled) dispatchEventWith(StoreEvent::PURCHASE_REQUESTED);
    if (!_enabled || !tryNative([&] { StoreKit::purchase(sku); }))
        dispatchEventWith(StoreEvent::PURCHASE_FAILED);
}

void StoreMobile::consume(const rt::Value& product) {
    tryNative([&] { StoreKit::consume(product); });
}

void StoreMobile::restore() {
    if (_enabled && !tryNative(StoreKit::restore)) dispatchEventWith(StoreEvent::RESTORE_FAIL);
}

}  // namespace game
