#include "features/store/Payments.h"

#include "features/promotions/CRMManager.h"
#include "features/store/StoreManager.h"
#include "features/store/platform/StoreWrapper.h"
#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {

const rt::FieldList& Payments::Order::fields() {
    static const rt::FieldList list{{"item", &Order::item},
                                    {"marksBundleBought", &Order::marksBundleBought},
                                    {"campaign", &Order::campaign}};
    return list;
}

Payments& Payments::instance() {
    return Singleton::service<Payments>();
}

void Payments::build() {
    Object::build();
    _handle = Singleton::gs().persistence().registerObject(*this);
    on(Singleton::gs(), GS::STORAGE_FAILURE, [this] { _isSaved = false; });
}

void Payments::request(const Order& order, Answer answered) {
    const std::string sku = order.item.sku;
    StoreManager::iapAuditLogger.info("requestPayment(%s)", sku.c_str());
    const rt::Value written = rt::writeRecord(order);  // before a callback can destroy the order's owner
    answer(PaymentOutcome::Unknown);
    _request = {sku, _orders[sku], std::move(answered)};
    IStore* store = StoreWrapper::store();
    if (!store || sku.empty()) return answer(PaymentOutcome::Refused);

    _isSaved = true;
    keep(sku, written);
    Singleton::gs().persistence().commit();
    if (!_isSaved) {
        TextManager& texts = Singleton::textManager();
        rt::make<GenericPopup>(texts.getText("save_failed_title"), texts.getText("save_failed_desc"))
            ->displayPopUp();
        return fail(PaymentOutcome::Refused);
    }
    store->purchase(sku);
}

void Payments::listenTo(IStore& store) {
    _listening.end();
    _listening.on(store, StoreEvent::PURCHASE_FAILED, [this](const StoreEvent& event) {
        if (isAboutTheRequest(event))
            fail(event.cancelled ? PaymentOutcome::Cancelled : PaymentOutcome::Refused);
    });
    _listening.on(store, StoreEvent::PURCHASE_DEFERRED, [this](const StoreEvent& event) {
        if (isAboutTheRequest(event)) answer(PaymentOutcome::Unknown);
    });
}

bool Payments::isAboutTheRequest(const StoreEvent& event) const {
    return _request && event.product["productIdentifier"].toString(_request->sku) == _request->sku;
}

std::optional<Payments::Order> Payments::orderFor(std::string_view sku) const {
    if (_orders[sku]["item"].isObject()) return rt::readRecord<Order>(_orders[sku]);
    const std::optional<CurrencyStoreObject> item = Singleton::storeManager().getStoreObject(sku);
    return item ? std::optional(Order{*item}) : std::nullopt;
}

void Payments::onGranted(std::string_view sku) {
    const rt::Value campaign = _orders[sku]["campaign"];
    keep(sku, {});
    if (_request && _request->sku == sku) return answer(PaymentOutcome::Paid);
    if (campaign.isObject()) Singleton::crmManager().onPaidLater(campaign);
}

void Payments::fail(PaymentOutcome outcome) {
    keep(_request->sku, _request->earlierOrder);
    Singleton::gs().saveSoon();
    answer(outcome);
}

void Payments::answer(PaymentOutcome outcome) {
    const std::optional<Request> request = std::exchange(_request, std::nullopt);
    if (request && request->answer) request->answer(outcome);
}

void Payments::keep(std::string_view sku, rt::Value order) {
    _orders.set(sku, std::move(order));
    _handle.persist();
}

}  // namespace game
