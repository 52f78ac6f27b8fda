#include "Badges.h"
#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/hub/badges/EventBaseBadge.h"
#include "services/bus/NotificationType.h"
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

const test::Exhibit BADGES{"event_badges", [](test::Player& game) {
    game.toHub(5);
    game.wait(5);
    test::BadgeRow row;
    double hours = -1;
    for (const auto& [type, theme] : {std::pair{"PVP", "pie"}, {"TVT", "tug"}, {"COE", "harvest"},
                                      {"HRE", "showboat"}, {"ETT", "market"}, {"LTM", "river"}})
        row.place(EventBadgeFactory(row.scheduler).create(run(type, theme, std::exchange(hours, 3 * hours + 3.2))), true);
    row.scheduler->executeBehaviours(nullptr);
}};

test::Exhibit featuring(const std::string& type) {
    return {"featured_" + type,
            [](test::Player& game) {
                game.toLevel(3);
                test::switchEveryFeatureOn();
                run("ETT", "market", 30);
                game.toHub(5);
            },
            {.documents = {{"MainMapConfig", R"({"featuredPanel": {"type": ")" + type + "\"}}"}}, .settleSeconds = 4}};
}

const test::Exhibit PANELS[] = {featuring("Heist"), featuring("Sale"), featuring("ETT")};

}  // namespace
