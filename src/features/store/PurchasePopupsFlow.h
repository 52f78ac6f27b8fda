// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// Payments show no popups. Whoever asks for a store over the screen learns how coins are earned.
class PurchasePopupsFlow : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchasePopupsFlow";
    void init() {}

private:
    void build() override;
};

class PurchaseTracker : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchaseTracker";
};

}  // namespace game
