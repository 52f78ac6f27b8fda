#pragma once
#include "board/model/Cell.h"
#include "board/model/PieceLook.h"
#include "features/tutorial/layers/HoleShapes.h"

namespace game {

// Everything that a tutorial's commands have uncovered so far. It stores only names, cells and pieces; their
// positions on the stage are computed each time the holes are generated.
class OverlayHoles {
public:
    struct Options {
        std::string type;
        rt::Point shift;
        bool highlight = false;  // pieces and named objects are lifted above the layer, not cut out
        bool useGlow = false;
    };
    Options options;

    // The arguments are lists of cells ("3_4") or of names. `nc` lists those that cannot be tapped.
    using List = rt::Value;
    void populateBoardObjects(const List& cords, const List& nc, const List& hand);
    void populateBoosters(const List& boosters, const List& nc, const List& hand);
    void populateCombinedObjects(const List& cords, const List& nc, const List& hand);
    void populateCustomer(const List& data);
    void populateButtons(const rt::Value& param);
    void populatePortals();
    void populateManualHole(const rt::Value& data);
    void populateSettingsHole();
    void clear();

    enum class Boosters { Included, Ignored };
    hole::Holes generateHoles(Boosters = Boosters::Included) const;

    bool isOpen(Cell) const;  // its piece was uncovered, and can be touched
    bool empty() const { return _entries.empty(); }
    bool areNamed() const {  // all entries come from populateButtons
        return std::ranges::all_of(_entries, [](auto& it) { return it.kind == Kind::Named; });
    }
    std::vector<std::string> missingTargets() const;  // not on the stage, or hidden
    std::vector<Cell> handCells() const;
    const std::vector<std::string>& boosterHands() const { return _boosterHands; }
    const List& glowCells() const { return _glowCells; }

private:
    enum class Kind { Piece, EmptyCell, Booster, PortalInlet, PortalOutlet, Manual, Customer, Named };
    struct Entry {
        Kind kind;
        bool clickable = false;
        std::string name;
        ObjectId piece;
        Cell cell;
        rt::Value placement;
        bool half = false;
    };

    std::optional<hole::Rectangle> holeOf(const Entry&) const;
    std::optional<hole::Rectangle> holeOverBoard(const Entry&) const;
    std::optional<hole::Hole> holeOfTheScreen() const;

    std::vector<Entry> _entries;
    std::vector<ObjectId> _handPieces;
    std::vector<std::string> _boosterHands;
    List _glowCells;
};

}  // namespace game
