#pragma once
#include "board/fsm/StateMachine.h"

#include <memory>

namespace game {

class Board;

namespace BoardMessage {
inline constexpr rt::Name FSM_TRY_SWAP = "board_fsm_swap";
inline constexpr rt::Name FSM_NEED_MERGE = "board_fsm_need_merge";  // settle without a move
inline constexpr rt::Name FSM_SWAP_OK = "board_fsm_swap_ok";
inline constexpr rt::Name FSM_SWAP_FAIL = "board_fsm_swap_fail";
inline constexpr rt::Name FSM_MAG_BUSH = "board_fsm_mag_bush";      // a rainbow was fed to a fountain
inline constexpr rt::Name FSM_ANIMS_DONE = "board_fsm_anims_done";  // the pass has been seen
inline constexpr rt::Name FSM_MERGE_OK = "board_fsm_merge_ok";
inline constexpr rt::Name FSM_MERGE_FAIL = "board_fsm_merge_fail";
inline constexpr rt::Name FSM_REDUCE_OK = "board_fsm_reduce_ok";
inline constexpr rt::Name FSM_REDUCE_FAIL = "board_fsm_reduce_fail";
}  // namespace BoardMessage

// Builds the state machine that runs the steps of a move. A board uses the same machine for all its levels.
class BoardFSMBuilder {
public:
    static std::unique_ptr<StateMachine> buildFSM(Board&);

private:
    static StateMachine& buildReduce(Board&, StateMachine& parent);
    static StateMachine& buildPostFX(Board&, StateMachine& parent);
    static StateMachine& buildChase(Board&, StateMachine& parent);
};

}  // namespace game
