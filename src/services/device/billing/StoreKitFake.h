#pragma once
#include "services/device/billing/StoreKitRecords.h"

namespace game {

class StoreKit;

// Replaces a missing billing extension: every purchase succeeds at once.
class StoreKitFake {
public:
    explicit StoreKitFake(StoreKit& facade) : _facade(facade) {}

    void init(const rt::Value& definitions, bool autoConsume);
    void purchase(std::string_view id);
    void consume(std::string_view id, std::string_view token);

private:
    void answer(const StoreKitEvent::Type&, const rt::Value& payload, std::string_view message = {});
    void answerWithProduct(const StoreKitEvent::Type&, std::string_view id);

    StoreKit& _facade;
    rt::Value _products;
    bool _autoConsume = false;
};

}  // namespace game
