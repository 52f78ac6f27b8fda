#include "features/level/round/ClosedLevel.h"

#include "features/level/popups/events/EventParts.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericPopup.h"

namespace game::ClosedLevel {

// Starting a level uses up a try (except in level 1); the first move costs a heart or keys. So a player who
// closes the game before the first move loses only the try.
std::string word() {
    const RoundRecord round = RoundRecord::current();
    if (round.outcome != RoundRecord::Outcome::Playing || Singleton::sessionFlags().hasBegunARound) return {};
    if (round.keys > 0) return Singleton::textManager().getText("level_left_gate");
    const int attempts = Singleton::user().getLevelValue(User::ATTEMPTS, round.mapLevel());
    const bool wasATry = attempts > round.attempts && EventParts::starsAreAtStake();
    if (!wasATry && !round.costAHeart) return {};
    const char* key = !wasATry ? "level_left_heart" : round.costAHeart ? "level_left_body" : "level_left_try";
    return Singleton::textManager().getText(key, EventParts::numberPlayed(round.level));
}

void tell(const std::string& word) {
    if (word.empty()) return;
    rt::make<GenericPopup>(Singleton::textManager().getText("level_left_title"), word)->pushToQueue();
}

}  // namespace game::ClosedLevel
