#pragma once
#include "board/session/GameController.h"
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// Owns the game that the player sees, `Singleton::gameController()`, and the configuration of its pieces.
class BoardService : public rt::Object, private TokenSource {
public:
    static constexpr rt::Name NAME = "BoardService";
    static BoardService& instance();

    GameController& controller() { return _controller; }
    const std::shared_ptr<const BoardConfig>& config();  // cached, except in tests from the editor
    void forgetConfig() { _config = nullptr; }           // after a developer has changed the pieces
    std::shared_ptr<const LevelPlan> planOf(const LevelDef& level) { return LevelPlan::of(level, config()); }
    RoundOptions optionsFor(const LevelDef&);  // for the current player, with a new seed

    // Plays one game with the AI player on a hidden board. It costs the player nothing. The result is sent as
    // "board_aiFinishedOneGame".
    void aiPlayOneGame(const LevelDef&);

    // The points that the remaining moves would bring after a win, played on a hidden board.
    int drawEndGameBonus(const LevelDef&, int movesLeft);

    // The game does not use this: a factor that would help players who have tried the current level often.
    double GetActualModifier() const;

    rt::Value dts;  // values of the difficulty tuning for the round's report
    bool lastResortShown = false;

protected:
    void build() override;

private:
    bool carriesTokens(rt::Name type) const override;
    bool validateIfCanSpawnToken(rt::Name type, double shareWithTokens) override;

    std::shared_ptr<const BoardConfig> _config;
    GameController _controller;
    rt::Ref<rt::Object> _machineRemote;
};

}  // namespace game
