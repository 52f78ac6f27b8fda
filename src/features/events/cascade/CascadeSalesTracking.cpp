#include "features/events/cascade/CascadeSalesTracking.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "services/analytics/TrackingManager.h"

namespace game {

static constexpr std::string_view EVENT = "cascade_sale", BADGE = "cascade_sale_badge";

rt::Value CascadeSalesTracking::baseParameters() const {
    return rt::Value::object(
        {{"event_id", EVENT}, {"task_id", std::string(EVENT) + "_" + std::to_string(_startTime)}});
}

void CascadeSalesTracking::trackStart() const {
    Singleton::trackingManager().taskStart(baseParameters());
}

void CascadeSalesTracking::trackUpdate() const {
    const auto& progress = CascadeSalesPersistence::getInstance();
    Singleton::trackingManager().taskUpdate(baseParameters()
                                                .set("sub_event_id", progress.getCurrentCycle() + 1)
                                                .set("last_claimed_node", progress.getCurrentSale() + 1));
}

void CascadeSalesTracking::trackPurchase() {
    const auto& progress = CascadeSalesPersistence::getInstance();
    Singleton::trackingManager().pushGameBonus(
        rt::Value::object({{"source", EVENT},
                           {"current_repetition", progress.getCurrentCycle() + 1},
                           {"current_node", progress.getCurrentSale() + 1}}));
}

void CascadeSalesTracking::trackEventClick() {
    Singleton::trackingManager().mainMapBadgeClicked(EVENT, BADGE);
}

void CascadeSalesTracking::trackEventShown() {
    Singleton::trackingManager().appItemShowed(BADGE);
}

void CascadeSalesTracking::trackPopupClick(Text popupName, Text clickCode) {
    Singleton::trackingManager().appPopupClicked("_" + std::string(popupName), clickCode);
}

void CascadeSalesTracking::trackPopupShown(Text popupName) {
    Singleton::trackingManager().appPopupShowed("_" + std::string(popupName));
}

}  // namespace game
