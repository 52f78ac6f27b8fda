// The traveller takes what the cascade sale gives away, and leaves when the next offer costs money.
#include "Traveller.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "features/events/cascade/CascadeSalesSetup.h"

namespace journey {
namespace {

bool hasAGift() {
    const game::CascadeSalesInstanceVO* sale = game::CascadeSalesSetup::getActiveEventInstance();
    const auto& progress = game::CascadeSalesPersistence::getInstance();
    return sale && progress.getEventId() == sale->id &&
           !game::CascadeSalesRowObjectFactory(*sale).getElementAt(progress.getCurrentSale()).isPriced();
}

const Habit HABITS[] = {
    {Urge::Visit, [](Traveller& player) { return hasAGift() && player.visit("CascadeSalesBadge"); }},
    {"CascadeSalesMainPopupHM", [](Traveller& player) {
         return hasAGift() ? player.pressIfReachable("openRow/saleButton") : player.dismiss();
     }}};

}  // namespace
}  // namespace journey
