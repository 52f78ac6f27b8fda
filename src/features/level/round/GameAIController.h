// STAND-IN
#pragma once
#include "board/definitions/LevelDef.h"
#include "features/level/round/BoardService.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/BoardEventType.h"

namespace game {

// Plays one level again and again, and only counts the wins. It passes "board_aiFinishedOneGame" on.
class GameAIController : public rt::EventDispatcher {
public:
    explicit GameAIController(LevelDef level) : _level(std::move(level)) {}

    void start() {
        on(Singleton::notificationDispatcher(), BoardEventType::AI_FINISHED_ONE_GAME,
           [this](const rt::Value& game) {
               _wins += game["state"].toBool();
               ++_played;
               send(BoardEventType::AI_FINISHED_ONE_GAME);
           });
        _playing = every(
            0.1, [this] { BoardService::instance().aiPlayOneGame(_level); }, _games);
    }
    void cancelAI() {
        _playing.cancel();
        _games = _played;
        send(BoardEventType::AI_FINISHED_ONE_GAME);
    }

    int getAINumWon() const { return _wins; }
    int getNumGames() const { return _games; }
    int getGameIndex() const { return _played; }
    std::string getAIResultsString() const {
        return "Won " + std::to_string(_wins) + " of " + std::to_string(_played);
    }

private:
    LevelDef _level;
    int _games = std::max(Singleton::sessionFlags().aiManyAmount, 1), _played = 0, _wins = 0;
    rt::Handle _playing;
};

}  // namespace game
