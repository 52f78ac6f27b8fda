#pragma once
#include "support/Services.h"
#include "support/TestBoard.h"
#include "ui/boardview/GameView.h"

#include <gtest/gtest.h>

namespace test {

std::string picturesOf(const rt::DisplayObject&);  // the visible textures, each followed by a space

// Only a board on the stage, in the place where a level screen would put it.
class OnScreen : public testing::Test {
protected:
    OnScreen();

    TestBoard& board(std::string_view picture) { return _board.emplace(picture); }
    void show();  // starts the board, and waits until it has settled
    void showLevel(std::shared_ptr<const game::LevelPlan>, std::uint64_t seed);
    static std::shared_ptr<const game::LevelPlan> planOf(int levelId);

    game::GameController& game() { return _board->game(); }
    game::GameView& view() { return *_view; }
    game::GameSprite& spriteAt(int x, int y, int layer = game::Layer::PIECES);
    rt::Point onStage(game::Cell cell) { return view().localToGlobal(view().centreOf(cell)); }

    void swipe(int x, int y, game::Direction);
    void settle();  // waits until the player can move, or the level is over
    void expectSpritesToAgreeWithTheModel();

    Services ground;
    std::vector<std::string> sounds;

private:
    void addView();

    std::optional<TestBoard> _board;
    rt::Ref<Probe> _ear;
    game::GameView* _view = nullptr;
};

}  // namespace test
