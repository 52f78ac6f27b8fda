#include "Badges.h"
#include "features/events/EventManager.h"
#include "features/hub/badges/FeatureBadges.h"
#include "features/loading/LoadOverlay.h"
#include "features/pages/ToasterMessageElement.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Gallery.h"

namespace {

using namespace game;

auto page(std::string id) {
    return [id](test::Player& game) {
        game.toHub(5);
        test::bus().send(NotificationType::CHANGE_CURRENT_SCREEN, id);
    };
}

const test::Exhibit ALBUM{"page_album", page("collections")};
const test::Exhibit STORY{"page_story", page("narrative")};
const test::Exhibit FRIENDS{"page_friends", page("social")};
const test::Exhibit SHOP{"page_shop", page("store")};

const test::Exhibit HARD{
    "hard_level_and_full_purse",
    [](test::Player& game) {
        game.toHub(5);
        Singleton::lifeManager().setNumLife(2);
        Singleton::lifeManager().startTimer();
        Singleton::user().addCurrency(50'000, "coins", User::Source::Earned);
    },
    {.documents = {{"HardLevelConfig", R"({"definitions": {"5": {"treatment": "Hard"}}})"}}}};

const test::Exhibit SUPER_HARD{
    "super_hard_level_and_endless_hearts",
    [](test::Player& game) {
        game.toHub(5);
        game.wait(5);
        Singleton::lifeManager().addInfiniteTime(1'800'000);
    },
    {.documents = {{"HardLevelConfig", R"({"definitions": {"5": {"treatment": "Super Hard"}}})"}}}};

const test::Exhibit BADGES{"badges",
                           [](test::Player& game) {
                               game.toTitle();
                               test::switchEveryFeatureOn();
                               game.toHub(40);
                               game.wait(5);
                               // Closes the introductions of new events.
                               test::bus().send(NotificationType::FORCE_CLOSE_POPUPS);
                           },
                           {.settleSeconds = 3.5}};

const test::Exhibit TOASTER{"toaster", [](test::Player& game) {
                                game.toHub(5);
                                auto& toaster =
                                    game.stage().add<ToasterMessageElement>("social_no_letters_body");
                                toaster.setPosition(game.stage().stageWidth() / 2, 400);
                                toaster.runAnimation();
                            }};

const test::Exhibit STREAK{"streak_and_tools",
                           [](test::Player& game) {
                               game.toTitle();
                               Singleton::eventManager().activate(EventDef{.id = "run", .type = "WSE"});
                               game.toHub(5);
                           },
                           {.developer = true}};

auto drive() {
    return [](test::Player& game) {
        game.toHub(5);
        LoadOverlay::instance().loadActive(1);
    };
}

const test::Exhibit DRIVE{"drive", drive(), {.settleSeconds = 2.7}};
const test::Exhibit CLOUDS{"drive_clouds", drive(), {.settleSeconds = 3.3}};
const test::Exhibit WORLD_NAME{"drive_world_name", drive(), {.settleSeconds = 4.8}};

}  // namespace
