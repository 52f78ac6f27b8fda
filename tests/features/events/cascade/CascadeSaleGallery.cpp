#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesToolsPopup.h"
#include "support/CascadeSale.h"
#include "support/Gallery.h"
#include "ui/popups/NamedPopups.h"

namespace {

using namespace game;

const std::map<std::string, std::string> FOR_ALL{{"CascadeSalesLiveConfig", R"({"instances": [
    {"id": 1, "startTime": 1, "endTime": 4102444800000, "cycles": 3,
     "sales": ["falls_1", "falls_2", "falls_3", "falls_4", "falls_5", "falls_6"]}]})"}};

auto fallsAt(int sale) {
    return [sale](test::Player& game) {
        game.toHub(5);
        game.wait(1);
        CascadeSalesPersistence::getInstance().setCurrentSale(sale);
        NamedPopups::display("CascadeSalesMainPopupHM");
    };
}

const test::Exhibit GIFT{"falls_gift", fallsAt(1), {.documents = FOR_ALL}};
const test::Exhibit OFFER{"falls_offer", fallsAt(4), {.documents = FOR_ALL}};
const test::Exhibit TOOLS{
    "falls_tools",
    [](test::Player& game) {
        game.toHub(5);
        CascadeSalesPersistence::getInstance().setEventShown(true);
        game.wait(1);
        rt::make<CascadeSalesToolsPopup>(CascadeSalesInstances::all().front())->displayPopUp();
    },
    {.documents = FOR_ALL, .developer = true}};

}  // namespace
