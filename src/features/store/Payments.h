// Paying with real money
//
//     item.requestPayment(guarded([this](PaymentOutcome outcome) { ... }));
//
// 1. A copy of exactly what the player was shown is written to the disk: the order. Then the platform's
//    payment sheet opens. If the order cannot be written, nothing is sold.
// 2. The platform's store reports the payment. StoreManager gives the goods of that order and notes the
//    transaction's id; both go into one save, which also removes the order.
// 3. Once that save is written the purchase is consumed.
//
// So the game may be killed at any point. If step 2 is not saved yet, the platform reports the purchase again
// at the next start, and the order still tells what was sold. Once it is saved, the transaction's id shows
// that the purchase only has to be consumed.
#pragma once
#include "features/store/AbstractStoreObject.h"
#include "services/gs/state/Persistence.h"

namespace game {

class IStore;
struct StoreEvent;

class Payments : public rt::Object, private Persistable {
public:
    static constexpr rt::Name NAME = "Payments";
    using Answer = rt::Function<void(PaymentOutcome)>;

    struct Order {
        CurrencyStoreObject item;
        bool marksBundleBought = false;
        rt::Value campaign;  // receipt of the campaign that sells the item, if any
        static const rt::FieldList& fields();
    };

    static Payments& instance();
    void request(const Order&, Answer = nullptr);  // an earlier request that is still open gets Unknown

    // Called by StoreManager and StoreWrapper.
    void listenTo(IStore&);
    // The saved order, or else one made from the catalogue; none if the catalogue lacks the item.
    std::optional<Order> orderFor(std::string_view sku) const;
    void onGranted(std::string_view sku);

private:
    struct Request {
        std::string sku;
        rt::Value earlierOrder;  // for the same sku, and perhaps paid: restored if this request fails
        Answer answer;
    };

    void build() override;
    bool isAboutTheRequest(const StoreEvent&) const;
    void fail(PaymentOutcome);
    void answer(PaymentOutcome);
    void keep(std::string_view sku, rt::Value order);

    std::string_view defaultKey() const override { return "com.fernlight.match.controller.Payments"; }
    void recover(std::string_view, int, const rt::Value& blob) override { _orders = blob; }
    rt::Value persist(std::string_view) override { return _orders; }

    rt::Value _orders = rt::Value::object();  // by sku
    std::optional<Request> _request;
    bool _isSaved = true;  // the last order is on the disk
    rt::Scope _listening{*this};
    PersistenceHandle _handle;
};

}  // namespace game
