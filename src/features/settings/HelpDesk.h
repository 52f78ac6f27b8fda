#pragma once
#include "data/Value.h"

#include <optional>

namespace game {

namespace help {
class ConversationWindow;
}

namespace HelpDesk {

help::ConversationWindow conversationAboutThePlayer();  // already holds the ids, device and level
std::optional<std::string> stageOfDifficulty();         // set while EveryoneHardManager makes levels harder
rt::Value withPossessions(rt::Value player);            // adds coins, boosters and the stage of difficulty
void open();  // shows the help articles, from where the player can write to support

}  // namespace HelpDesk
}  // namespace game
