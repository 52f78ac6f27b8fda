#pragma once
#include "data/Value.h"

#include <optional>

namespace game {

namespace help {
class ConversationWindow;
}

namespace HelpDesk {

help::ConversationWindow conversationAboutThePlayer();  // already holds the ids, device and level
std::optional<std::string> stageOfDifficulty();         // the current stage of EveryoneHardManager
rt::Value withPossessions(rt::Value player);            // adds coins, boosters and that stage
void open();  // shows the help articles, from which the player can start that conversation

}  // namespace HelpDesk
}  // namespace game
