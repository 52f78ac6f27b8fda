#pragma once

namespace game {

namespace help {
class ConversationWindow;
}

namespace HelpDesk {

help::ConversationWindow conversationAboutThePlayer();  // with all that our staff would otherwise have to ask
void open();  // at the common questions, which lead to that conversation

}  // namespace HelpDesk
}  // namespace game
