#pragma once
#include "board/session/GameController.h"
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// Keeps the game that the player sees, `Singleton::gameController()`, and the pieces that it is played with.
class BoardService : public rt::Object, private TokenSource {
public:
    static constexpr rt::Name NAME = "BoardService";
    static BoardService& instance();

    GameController& controller() { return _controller; }
    const std::shared_ptr<const BoardConfig>& config();  // read once in a run
    void forgetConfig() { _config = nullptr; }           // a developer has changed the pieces
    std::shared_ptr<const LevelPlan> planOf(const LevelDef& level) { return LevelPlan::of(level, config()); }
    RoundOptions optionsFor(const LevelDef&);  // for this player, now, with a fresh seed

    // Plays one game with the AI player on a hidden board, at no cost to the player. The result goes out as
    // "board_aiFinishedOneGame".
    void aiPlayOneGame(const LevelDef&);

    // What the moves that are left after a win would bring, played on a hidden board.
    int drawEndGameBonus(const LevelDef&, int movesLeft);

    // How much help the player's attempts at the current level would call for. The refill ignores it.
    double GetActualModifier() const;

    rt::Value dts;  // what the difficulty tuning wants in the round's report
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
