#pragma once

namespace game {

int inboxSize();  // number of letters in the player's inbox; defined by the inbox

}  // namespace game
