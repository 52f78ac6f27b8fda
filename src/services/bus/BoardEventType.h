// The board's messages on the app's bus. Code that has access to the board may use the board's own bus
// instead (BoardListener); these messages are for the rest of the game. Counters are sent when the player
// sees them change, not when the rules change them.
#pragma once
#include "board/definitions/LevelRequirementDef.h"
#include "board/match/MatchType.h"
#include "board/model/PieceLook.h"
#include "data/Value.h"
#include "runtime/core/Message.h"

namespace game {

namespace GameLoopEvent {
constexpr rt::Message<> BOARD_READY{"boardReady"};
constexpr rt::Message<> FINALIZE_MOVE{"finalizeMove"};
constexpr rt::Message<> REDUCE_COMPLETE{"reduceComplete"};
constexpr rt::Message<> REDUCE_COMPLETE_LOWER_PRIORITY{"reduceCompleteLowerPriority"};
constexpr rt::Message<> GAME_OVER{"gameOver"};
}  // namespace GameLoopEvent

struct CollectedGoal {
    PieceLook object;
    LevelRequirementDef goal;
};

namespace BoardEventType {
constexpr rt::Message<> BOARD_SETUP_COMPLETE{"boardSetupComplete"};
constexpr rt::Message<> BOARD_SLIDE_IN_COMPLETE{"board_boardSlideInComplete"};
constexpr rt::Message<> CHANGE{"board_change"};
constexpr rt::Message<MatchType> MATCH{"board_match"};
constexpr rt::Message<bool> REDUCED{"board_reduced"};  // true if anything exploded
constexpr rt::Message<CollectedGoal> COLLECT_GOAL{"board_collectGoal"};
constexpr rt::Message<> CHECK_MOVES{"checkMoves"};

constexpr rt::Message<int> MOVE{"match_mgr_move"};  // the number of moves left
constexpr rt::Message<> MOVES_ADDED{"board_movesAdded"};
constexpr rt::Message<int> SCORE_CHANGE{"score_mgr_scoreChange"};
constexpr rt::Message<int> THRESHOLD_CHANGE{"board_thresholdChange"};  // number of stars
constexpr rt::Message<int> ADDED_EXTRA_MOVE_POINTS{"board_addedExtraMovePoints"};

constexpr rt::Message<bool> SHUFFLING{"board_shuffling"};  // true if there was no possible move
constexpr rt::Message<> SHUFFLE_COMPLETE{"board_shuffleComplete"};
constexpr rt::Message<> SHUFFLE_FAIL{"board_shuffleFail"};
constexpr rt::Message<> BONUS_DETONATE{"board_bonus_detonate"};
constexpr rt::Message<> UNDO_MOVE{"board_undoMove"};
constexpr rt::Message<int> UNDO_STEPS_CHANGED{"board_undoStepsChanged"};

constexpr rt::Message<PieceLook> MODIFIER_EXPLODE{"board_modifierExplode"};
constexpr rt::Message<PieceLook> COLLECT_TARGET_ADDED{"board_collect_target_added"};
constexpr rt::Message<PieceLook> COLLECT_TARGET_REVEALED{"board_collect_target_revealed"};
constexpr rt::Message<PieceLook> OBSTRUCTION_REMOVED{"board_iceRemoved"};
constexpr rt::Message<ObjectId> OBJECT_ADDED{"object_added"};  // the object's sprite is now on the board
constexpr rt::Message<> DISCO_SQUARE_TRIGGERED{"board_discoSquareTriggered"};

constexpr rt::Message<rt::Value> AI_FINISHED_ONE_GAME{"board_aiFinishedOneGame"};
constexpr rt::Message<> AI_READY_FOR_LEVEL{"board_aiReadyForLevel"};

// Reserved: never sent.
constexpr rt::Message<> EXPLODE{"board_explode"};
constexpr rt::Message<> FORCE_SHOW_OBJECT_SCORE{"board_forceShowObjectScore"};
constexpr rt::Message<> RESET{"board_reset"};
constexpr rt::Message<> CUSTOMERS_LEFT_CHANGED{"board_customersLeftChanged"};
constexpr rt::Message<> POST_MOVE_EFFECT_PROGRESS{"board_postMoveEffectProgress"};
constexpr rt::Message<> OBJECTS_VIEW_RESET{"objectsViewReset"};
}  // namespace BoardEventType

}  // namespace game
