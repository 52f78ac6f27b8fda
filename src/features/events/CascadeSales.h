// STAND-IN
#pragma once
#include "runtime/display/Container.h"
#include "services/ServicesManager.h"

#include <optional>

namespace game {

struct CascadeSalesInstanceVO {
    std::string id;
    double startTime = 0, endTime = 0;  // milliseconds since 1970
};

// No cascade of offers is on.
class CascadeSalesSetup : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesSetup";

    static bool isActive() { return getActiveEventInstance().has_value(); }
    static std::optional<CascadeSalesInstanceVO> getActiveEventInstance() {
        return Singleton::service<CascadeSalesSetup>().running;
    }
    static void processPendingPurchase(std::string_view /*sku*/) {}
    static bool saleBadge() { return false; }  // whether its badge wears a price tag

    std::optional<CascadeSalesInstanceVO> running;  // for a test
};

class CascadeSalesPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesPersistence";

    bool getEventInited() const { return true; }
    bool getEventShown() const { return _shown; }
    void setEventShown(bool shown) { _shown = shown; }

private:
    bool _shown = false;
};

struct CascadeSalesTracking {
    CascadeSalesInstanceVO instance;

    void trackShown(std::string_view /*item*/) const {}
    void trackClick(std::string_view /*event*/, std::string_view /*item*/) const {}
};

class LightingFrameReel : public rt::Container {};

}  // namespace game
