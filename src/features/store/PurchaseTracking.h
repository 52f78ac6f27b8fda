#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

struct AbstractStoreObject;

// Reports the revenue of each payment, with what was bought and where.
class PurchaseTracking : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchaseTracking";
    static rt::Value productDetails(const AbstractStoreObject&);

protected:
    void build() override;
    virtual void onPurchaseSuccess(const AbstractStoreObject&, const rt::Value& product);
};

class PurchaseTrackingFacebook : public PurchaseTracking {
public:
    static constexpr rt::Name NAME = "PurchaseTrackingFacebook";

private:
    void onPurchaseSuccess(const AbstractStoreObject&, const rt::Value& purchase) override;
};

}  // namespace game
