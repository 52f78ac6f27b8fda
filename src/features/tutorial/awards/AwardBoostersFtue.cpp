#include "features/tutorial/awards/AwardBoostersFtue.h"

#include "features/tutorial/awards/AwardBoosterFanfare.h"
#include "features/tutorial/cards/CardKind.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr int TOPPED_UP_TO = 4;

}  // namespace

AwardBoostersFtue::AwardBoostersFtue(const rt::Value& args)
    : UIBuilderPopup(rt::Name::of(AWARD_CARD), {}),
      _boosterType(args["boosterType"].toString("single_block_breaker")),
      _amount(
          args["amount"].toInt(TOPPED_UP_TO - Singleton::user().getBooster(User::BOOSTER, _boosterType))) {}

void AwardBoostersFtue::displayPopUp(rt::Action) {
    if (std::exchange(_begun, true)) return;
    const auto claim = guarded([this] { onTriggered(); });
    if (_amount > 0)
        rt::runtime().stage().add<AwardBoosterFanfare>(_boosterType, claim, _amount);
    else
        after(0, claim);
}

// If the player has left the level, this popup is already closing, and the award is not marked as claimed.
void AwardBoostersFtue::onTriggered() {
    if (isClosing()) return;
    playSound("hm_sfx_coins_purchased");
    bus().send(NotificationType::FTUE_POPUP_BUTTON_TRIGGERED);
    bus().send(NotificationType::START_GAME_SLIDER_END_CALLBACK);
    closePopUp();
    Singleton::user().setFtueAwardClaimed(RoundRecord::current().place);
}

}  // namespace game
