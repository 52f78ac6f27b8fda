#pragma once
#include "board/session/Board.h"

#include <map>
#include <string>

namespace test {

// Keeps a copy of the board up to date from the happenings alone, as the picture on screen does, and compares
// the copy with the real board after every pass. It reports a pass as shown only when `release` is called.
class MirrorStage final : public game::BoardStage {
public:
    void showBoard(const game::Board&) override;
    void show(std::span<const game::Happening>, game::PassShown) override;
    void release() { _shown(); }

    const std::string& difference() const { return _difference; }  // empty while both boards agree

private:
    void follow(const game::Happening&);
    void update(const game::PieceLook&);
    void compare();

    const game::Board* _board = nullptr;
    std::map<game::ObjectId, game::PieceLook> _pieces;
    game::PassShown _shown;
    std::string _difference;
};

}  // namespace test
