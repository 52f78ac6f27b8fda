#pragma once
#include "data/Value.h"

#include <optional>

namespace game {

namespace help {
class ConversationWindow;
}

namespace HelpDesk {

help::ConversationWindow conversationAboutThePlayer();  // tells our staff all that they would ask for
std::optional<std::string> stageOfDifficulty();         // see level/tuning/EveryoneHardManager.cpp
rt::Value withPossessions(rt::Value player);            // the coins, boosters and all that help may ask about
void open();  // shows the common questions, which lead to that conversation

}  // namespace HelpDesk
}  // namespace game
