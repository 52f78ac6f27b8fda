#pragma once

namespace game {

int inboxSize();  // the letters that wait for the player; the inbox answers

}  // namespace game
