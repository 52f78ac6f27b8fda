// The traveller takes the campaigns' gifts, closes offers that cost money, and taps each campaign badge once
// a day.
#include "Traveller.h"
#include "features/promotions/CRMManager.h"

namespace journey {
namespace {

bool answerACampaign(Traveller& player) {
    if (!game::Singleton::crmManager().hasPopup()) return false;
    player.wait(1);
    player.notice(player.textOf("campaign"));
    player.photograph("campaign_after_" + std::to_string(player.today.wins) + "_wins");
    return player.pressIfReachable("campaign/ok") || player.pressIfReachable("campaign/close");
}

bool lookAtTheSales(Traveller& player) {
    return player.visitOnceADay("SaleBadge") ||
           (game::Singleton::crmManager().hasMapBadge() && player.visitOnceADay("campaign/ok"));
}

const Habit CAMPAIGN{Urge::Now, answerACampaign}, SALES{Urge::Visit, lookAtTheSales};

}  // namespace
}  // namespace journey
