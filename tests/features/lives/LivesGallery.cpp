#include "features/lives/LivesPopups.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "support/Adverts.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

auto withHearts(int hearts) {
    return [=](Player& game) {
        game.toHub();
        Singleton::lifeManager().setNumLife(hearts);
        openLivesPopup();
    };
}

const Exhibit NONE{"out_of_hearts", withHearts(0)};
const Exhibit SOME{"more_hearts", withHearts(2)};
const Exhibit FULL{"full_hearts", withHearts(5)};
const Exhibit BUNDLES{
    "bundles_of_hearts",
    withHearts(2),
    {.documents = {{"HeartRebalanceConfig", R"({"enabled": true, "container2Button": false})"}}}};

const Exhibit VIDEO{"out_of_hearts_with_a_video", [](Player& game) {
                        game.toHub();
                        test::offerVideos("OOL");
                        Singleton::lifeManager().setNumLife(0);
                        openLivesPopup();
                    }};

auto withApple(int hearts, bool video = false) {
    return [=](Player& game) {
        game.toHub();
        Singleton::gs().setSocialId("siwa1");
        if (video) test::offerVideos("OOL");
        Singleton::lifeManager().setNumLife(hearts);
        openLivesPopup();
    };
}

const Exhibit APPLE_NONE{"out_of_hearts_siwa", withApple(0)};
const Exhibit APPLE_VIDEO{"out_of_hearts_with_a_video_siwa", withApple(0, true)};
const Exhibit APPLE_SOME{"more_hearts_siwa", withApple(2)};
const Exhibit APPLE_BUNDLES{"bundles_of_hearts_siwa",
                            withApple(2),
                            {.documents = {{"HeartRebalanceConfig", R"({"enabled": true})"}}}};

const Exhibit FLIGHT{"heart_in_flight",
                     [](Player& game) {
                         withHearts(2)(game);
                         game.press("button_buy_heart");
                     },
                     {.settleSeconds = 1.2, .leave = [](Player& game) { game.wait(5); }}};

const Exhibit UNLIMITED{"unlimited_hearts", [](Player& game) {
                            game.toHub();
                            Singleton::lifeManager().addInfiniteTime(1'800'000);
                            openLivesPopup();
                        }};

}  // namespace
