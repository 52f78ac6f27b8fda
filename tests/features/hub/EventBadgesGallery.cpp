#include "Badges.h"
#include "features/events/EventManager.h"
#include "support/Gallery.h"

namespace {

using namespace game;

const EventDef& run(const char* type, const std::string& theme, double hoursLeft) {
    return Singleton::eventManager().activate({.id = theme,
                                               .type = type,
                                               .enabled = true,
                                               .startTime = test::msFromNow(-90'000),
                                               .endTime = test::msFromNow(hoursLeft * 3600),
                                               .badgeImage = "event_badge_" + theme});
}

const test::Exhibit BADGES{"event_badges",
                           [](test::Player& game) {
                               game.toLevel(3);
                               double hours = 0.2;
                               for (const auto& [type, theme] : {std::pair{"PVP", "pie"},
                                                                 {"TVT", "tug"},
                                                                 {"COE", "harvest"},
                                                                 {"HRE", "showboat"},
                                                                 {"ETT", "market"},
                                                                 {"LTM", "river"}})
                                   run(type, theme, std::exchange(hours, 3 * hours + 2));
                               game.toHub(5);
                           },
                           {.settleSeconds = 4}};

const test::Exhibit PANEL{
    "featured_panel",
    [](test::Player& game) {
        game.toLevel(3);
        run("ETT", "market", 30);
        game.toHub(5);
    },
    {.documents = {{"MainMapConfig", R"({"featuredPanel": {"type": "ETT"}})"}}, .settleSeconds = 4}};

}  // namespace
