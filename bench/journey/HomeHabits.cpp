// At home the traveller takes every sticker and chest that the stars buy, and follows the tutorials.
#include "Traveller.h"

namespace journey {
namespace {

bool followTheTutorial(Traveller& player) {
    if (!player.shows("TutorialStep")) return false;
    return player.visit("claimButton_highlighted") || player.visit("firstBadge_highlighted") ||
           player.visit("nextLevelButton") || player.visit("TutorialStep");
}

const Habit HABITS[] = {
    {Urge::Now, [](Traveller& player) { return player.pressIfReachable("PhoneSheet/dismiss"); }},
    {Urge::Now,
     [](Traveller& player) { return player.shows("starsButtons") && player.pressIfReachable("cancelBtn"); }},
    {Urge::Now, followTheTutorial},
    {Urge::Visit, [](Traveller& player) { return player.visit("claimButton"); }},
};

}  // namespace
}  // namespace journey
