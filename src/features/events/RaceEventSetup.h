// STAND-IN
#pragma once
#include "features/events/RaceEventPersistence.h"
#include "services/ServicesManager.h"

#include <optional>

namespace game {

struct RaceEventInstanceVO {
    std::string id;
    double startTime = 0, endTime = 0;  // milliseconds since 1970
};

// No race is on.
class RaceEventSetup : public rt::Object {
public:
    static constexpr rt::Name NAME = "RaceEventSetup";

    static bool isActive() { return getActiveEventInstance().has_value(); }
    static std::optional<RaceEventInstanceVO> getActiveEventInstance() {
        return Singleton::service<RaceEventSetup>().running;
    }
    static double startPopupChance() { return 0; }

    std::optional<RaceEventInstanceVO> running;  // for a test
};

struct RaceEventMainPopupFactory {
    static std::string getMainPopup() { return "RaceEventMainPopup"; }  // a name for PopupClasses
};

struct RaceEventTracking {
    RaceEventInstanceVO instance;

    void trackShown(std::string_view /*item*/) const {}
    void trackClick(std::string_view /*event*/, std::string_view /*item*/) const {}
};

}  // namespace game
