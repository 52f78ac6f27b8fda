// The traveller reads every balloon, and does what the hand shows.
#include "Traveller.h"

#include "support/Tutorials.h"

namespace journey {
namespace {

using namespace game;

bool doAsHeIsShown(Traveller& player) {
    if (!Singleton::inited() || !player.waitFor("tutorial_overlay", 0)) return false;
    if (player.visit("tutorial_button") || player.visit("free_box/purchaseButton")) return true;

    const std::vector<rt::Point> open = test::openInTheTutorial();
    player.visit("tutorial_overlay");  // some lessons continue after a tap anywhere
    if (open.empty()) return false;
    open.size() == 2 && player.shows("tutorial_hand") ? player.swipe(open[0], open[1]) : player.tap(open[0]);
    player.wait(0.5);
    return true;
}

const Habit TAUGHT{Urge::Now, doAsHeIsShown};

}  // namespace
}  // namespace journey
