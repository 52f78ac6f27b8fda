#include "features/level/round/ClosedLevel.h"

#include "features/level/popups/events/EventParts.h"
#include "services/Singleton.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericPopup.h"

namespace game::ClosedLevel {

bool costAHeart() {
    const RoundRecord round = RoundRecord::current();
    return round.outcome == RoundRecord::Outcome::Playing && round.costAHeart &&
           !Singleton::lifeManager().userLostALife();  // in this run
}

void tellOfTheHeart() {
    TextManager& texts = Singleton::textManager();
    rt::make<GenericPopup>(
        texts.getText("level_left_title"),
        texts.getText("level_left_body", EventParts::numberPlayed(RoundRecord::current().level)))
        ->pushToQueue();
}

}  // namespace game::ClosedLevel
