#pragma once

namespace game {

int inboxSize();  // number of letters in the player's inbox; defined in features/social/inbox

}  // namespace game
