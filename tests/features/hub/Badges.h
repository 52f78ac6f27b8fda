// Switches features on, and lays out their badges.
#pragma once
#include "features/hub/badges/BadgesContainer.h"
#include "features/hub/badges/BadgesOrder.h"
#include "support/Campaign.h"
#include "support/CascadeSale.h"
#include "support/Game.h"
#include "support/Heist.h"
#include "support/Quests.h"
#include "support/Race.h"
#include "support/Story.h"

namespace test {

inline double msFromNow(double seconds) {
    return double(rt::now()) + seconds * 1000;
}

inline void switchEveryFeatureOn() {
    using game::Singleton;
    openTheCellar();
    makeTheNextFreeHeistCome(5400);
    test::startASale(7200);
    test::makeTheWheelDue();
    openTheRegatta();
    openTheFalls();
    test::openSeasonalStory();
    loadTheRegatta();
    loadTheFalls();
}

// Two columns on the stage, filled in turn as the home page does it.
struct BadgeRow {
    BadgeRow() {
        for (const int side : {0, 1}) {
            columns[side] = &rt::runtime().stage().add<game::BadgesContainer>(128.f, 420.f);
            columns[side]->setPosition(side ? 506 : 6, 200);
        }
    }

    game::IBadge& place(rt::Ref<game::IBadge> badge, bool animateIn = false) {
        const int side = placed++ % 2;
        columns[side]->addBadge(badge);
        badge->setPosition(side);
        badge->placeBadge(animateIn);
        return *badge;
    }
    rt::Ref<game::IBadge> make(std::string_view type) {
        return game::BadgesOrder({}, scheduler).getBadge(type);
    }
    game::IBadge& place(std::string_view type, bool animateIn = false) {
        return place(make(type), animateIn);
    }

    rt::Ref<game::BadgesScheduler> scheduler = rt::make<game::BadgesScheduler>();
    game::BadgesContainer* columns[2];
    int placed = 0;
};

}  // namespace test
