#pragma once

namespace game {

int inboxSize();  // number of letters that wait for the player; defined by the inbox

}  // namespace game
