// The traveller takes what a campaign gives him, and closes those that want money.
#include "Traveller.h"
#include "features/promotions/CRMManager.h"

namespace journey {
namespace {

bool answerACampaign(Traveller& player) {
    if (!game::Singleton::crmManager().hasPopup()) return false;
    player.wait(1);
    player.photograph("campaign_after_" + std::to_string(player.today.wins) + "_wins");
    return player.pressIfReachable("campaign/ok") || player.pressIfReachable("campaign/close");
}

const Habit CAMPAIGN{Urge::Now, answerACampaign};

}  // namespace
}  // namespace journey
