#include "features/events/cascade/CascadeSalesToolsPopup.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "runtime/controls/Theme.h"
#include "ui/developer/DateTimeSpinner.h"
#include "ui/developer/PlumageUIUtil.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

using namespace PlumageUIUtil;

CascadeSalesToolsPopup::CascadeSalesToolsPopup(const CascadeSalesInstanceVO& instance)
    : BasePopupDev({0.9f * LayoutUtils::stageWidth(), 0.9f * LayoutUtils::stageHeight()}),
      _instance(instance) {}

void CascadeSalesToolsPopup::build() {
    BasePopupDev::build();
    setName("CascadeSalesToolsPopup");
    const auto progress = [] { return &CascadeSalesPersistence::getInstance(); };
    auto& list = addChild(scrollContainerWithVerticalLayout());
    list.setPosition(GAP, GAP);
    list.setSize(width() - 2 * GAP, height() - 2 * GAP);

    labelWithText("Cascade Sales Tools", &list)->setWidth(width() - 2 * GAP);
    const int lastSale = int(_instance.sales.size()) - 1;
    labelWithText("Current Sale", &list);
    const auto sale =
        createAndAddNumericStepper(scope(), {0, double(lastSale), 1}, progress()->getCurrentSale(), list,
                                   [progress](double chosen) { progress()->setCurrentSale(int(chosen)); });
    sale->setName("currentSale");

    labelWithText("Current Cycle", &list);
    rt::Weak<rt::NumericStepper> cycle;
    if (_instance.cycles < 0) {
        labelWithText("The event doesn't have cycles", &list);
    } else {
        const auto stepper = createAndAddNumericStepper(
            scope(), {0, double(_instance.cycles), 1}, progress()->getCurrentCycle(), list,
            [progress](double chosen) { progress()->setCurrentCycle(int(chosen)); });
        stepper->setName("currentCycle");
        cycle = stepper;
    }
    buttonWithLabelAndCallback(
        scope(), "Go to last sale",
        [this, lastSale, sale = rt::Weak<rt::NumericStepper>(sale), cycle] {
            sale.with([&](rt::NumericStepper& stepper) { stepper.setValue(lastSale); });
            cycle.with([&](rt::NumericStepper& stepper) { stepper.setValue(_instance.cycles); });
        },
        &list);

    const rt::Milliseconds start = _instance.startTime.value_or(0);
    labelWithText("Event start time: " + std::to_string(start) + " \n " + DateTimeSpinner::textOf(start),
                  &list);
    labelWithText("Event End time:", &list);
    auto& end = list.content().add<DateTimeSpinner>(start, _instance.endTime.value_or(start));
    on(end, rt::CHANGE, [this, &end] {
        CascadeSalesInstances::edit(
            _instance.id, [&end](CascadeSalesInstanceVO& instance) { instance.endTime = end.value(); });
    });
    buttonWithLabelAndCallback(
        scope(), "Close", [this] { closePopUp(); }, &list);
}

}  // namespace game
