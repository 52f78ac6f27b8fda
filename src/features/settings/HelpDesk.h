#pragma once
#include <optional>
#include <string>

namespace game {

namespace help {
class ConversationWindow;
}

namespace HelpDesk {

help::ConversationWindow conversationAboutThePlayer();  // with all that our staff would otherwise have to ask
std::optional<std::string> stageOfDifficulty();         // if any; the tuning of the levels knows it
void open();  // at the common questions, which lead to that conversation

}  // namespace HelpDesk
}  // namespace game
