#pragma once
#include "board/ai/BoardMoveMaker.h"
#include "board/session/IObjectiveManager.h"

#include <vector>

namespace rt {
class Value;
}

namespace game {

class GameController;

struct AIGameResult {
    struct GoalLeft {
        int goal;
        rt::Name object_type;
        Color color;
        int numLeft;

        bool operator==(const GoalLeft&) const = default;
    };

    rt::Value toValue() const;  // what the message "board_aiFinishedOneGame" carries
    bool operator==(const AIGameResult&) const = default;

    int level = 0;
    bool state = false;  // true: won
    int movesLeft = 0;   // at the win
    int score = 0;       // includes the bonus for the moves left
    int stars = 0;
    int shuffleCount = 0;
    bool directFail = false;  // lost because no shuffle gave a move

    // The fields below are set only when the game was lost.
    double goalsLeft = 0;  // despite its name, the share that was met; toValue() writes the percentage left
    std::vector<GoalLeft> goals;
    IObjectiveManager::Counts ordersLeft;
    IObjectiveManager::Counts modeDetails;
};

// An automatic player. Its choices follow from the round's seed, so it plays the same game with a stage and
// without one.
class AIPlayer {
public:
    AIPlayer(GameController&, AIStyle);  // make a new one for each round, after the round is loaded

    bool makeMove();               // swipes, as a player would; false when the board takes no move now
    AIGameResult aiPlayOneGame();  // from the start to the end, on a board without a stage

private:
    AIStyle nextStyle();
    AIGameResult result() const;

    GameController& _game;
    AIStyle _style;
    int _moves = 0;
    rt::Random _random;
};

}  // namespace game
