#pragma once
#include "runtime/layout/Binder.h"

namespace rt {
class Group;
class Image;
class TextField;
}  // namespace rt

namespace game {

class Board;
struct LevelDef;

// A level's goals as up to three icons with their counts, in a layout that has "piece1" to "piece3".
class GoalPieces {
public:
    static constexpr int MOST = 3;
    struct Piece {
        std::string icon;
        std::optional<int> count;
    };
    using Pieces = std::optional<std::vector<Piece>>;  // none: the mode has no goals to list
    static Pieces goalsOf(const LevelDef&);
    static Pieces leftOn(const Board&, std::string_view mode);

    void bind(rt::Binder&);
    void show(const Pieces&, rt::DisplayObject* sign) const;  // hides `sign` if the mode has no goals to list

private:
    struct Slot {
        rt::Container* piece = nullptr;
        rt::Image* icon = nullptr;
        rt::TextField* count = nullptr;
    };
    std::array<Slot, MOST> _slots;
    rt::Group* _pieceLayout = nullptr;
};

}  // namespace game
