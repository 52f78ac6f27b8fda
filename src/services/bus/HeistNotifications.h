// Heist.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> HEIST_SET_PICK_A_DOOR_STATE{"heistSetPickADoorState"};
constexpr rt::Message<rt::Value> HEIST_SET_WIN_STATE{"heistSetWinState"};
constexpr rt::Message<rt::Value> HEIST_SET_KEEP_PLAYING_STATE{"heistSetKeepPlayingState"};
constexpr rt::Message<rt::Value> HEIST_SET_POST_KEEP_PLAYING_STATE{"heistSetPostKeepPlayingState"};
constexpr rt::Message<rt::Value> HEIST_SET_GOLDEN_STATE_STATE{"heistSetGoldenStateState"};
constexpr rt::Message<rt::Value> HEIST_SET_END_STATE{"heistSetEndState"};
constexpr rt::Message<rt::Value> HEIST_BLOCK_BOUNCE{"heistBlockBounce"};
constexpr rt::Message<rt::Value> HEIST_KEEP_PLAYING_BUTTON_PRESSED{"heistKeepPlayingButtonPressed"};
constexpr rt::Message<rt::Value> HEIST_BOUNTY_UPDATED{"heistBountyUpdated"};
constexpr rt::Message<rt::Value> HEIST_VOSSBERG_CHANCE_UPDATED{"heistVossbergChanceUpdated"};
constexpr rt::Message<rt::Value> HEIST_UPDATE_AUTOPLAY_BUTTON{"heistUpdateAutoplayButton"};
constexpr rt::Message<rt::Value> HEIST_PLAY_POPUP_SHOW{"heistPlayPopupShow"};
constexpr rt::Message<rt::Value> HEIST_TOP_BAR{"heistTopBar"};

}  // namespace game::NotificationType
