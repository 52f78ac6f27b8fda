// The heist. Its states are explained in features/heist/run/HeistStateManager.h.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<> HEIST_SET_PICK_A_DOOR_STATE{"heistSetPickADoorState"};
constexpr rt::Message<> HEIST_SET_WIN_STATE{"heistSetWinState"};
constexpr rt::Message<> HEIST_SET_KEEP_PLAYING_STATE{"heistSetKeepPlayingState"};
constexpr rt::Message<> HEIST_SET_POST_KEEP_PLAYING_STATE{"heistSetPostKeepPlayingState"};
constexpr rt::Message<> HEIST_SET_GOLDEN_STATE_STATE{"heistSetGoldenStateState"};
constexpr rt::Message<> HEIST_SET_END_STATE{"heistSetEndState"};
constexpr rt::Message<> HEIST_BLOCK_BOUNCE{"heistBlockBounce"};
constexpr rt::Message<> HEIST_KEEP_PLAYING_BUTTON_PRESSED{"heistKeepPlayingButtonPressed"};
constexpr rt::Message<> HEIST_BOUNTY_UPDATED{"heistBountyUpdated"};
// True if no closed door hides the trap: in the golden vault, and after the trap has been found.
constexpr rt::Message<bool> HEIST_VOSSBERG_CHANCE_UPDATED{"heistVossbergChanceUpdated"};
constexpr rt::Message<> HEIST_UPDATE_AUTOPLAY_BUTTON{"heistUpdateAutoplayButton"};
constexpr rt::Message<> HEIST_PLAY_POPUP_SHOW{"heistPlayPopupShow"};
constexpr rt::Message<bool> HEIST_TOP_BAR{"heistTopBar"};  // true: show the player's coins and gems

}  // namespace game::NotificationType
