/*
 * Replays the happenings of each pass on a map of piece looks keyed by object id, then holds that
 * map against the real board. The board has to be shown once before the first pass, because that
 * fills the map and keeps the pointer which comparing and undoing read. The first mismatch is kept
 * as text and ends all further comparing.
 */
#include "board/soak/MirrorStage.h"

namespace test {
namespace {

using namespace game;

std::string describe(const PieceLook& piece) {
    return std::string(piece.definition->id) + " (" + std::string(nameOf(piece.color)) + ", " +
           piece.textureName().text() + ", " + nameOf(piece.modifier).text() + ") at " +
           piece.cell.position();
}

// Layer counts may differ as long as both looks give the same texture name; everything else
// compared here must be equal.
bool lookAlike(const PieceLook& one, const PieceLook& other) {
    return one.definition == other.definition && one.cell == other.cell && one.color == other.color &&
           one.modifier == other.modifier && one.modifierOpen == other.modifierOpen &&
           one.modifierLayer == other.modifierLayer && one.moleculeState == other.moleculeState &&
           (one.layerCount == other.layerCount || one.textureName() == other.textureName());
}

}  // namespace

void MirrorStage::showBoard(const Board& board) {
    _board = &board;
    _pieces.clear();
    board.forEachObject([this](const GameObject& object) { _pieces[object.id()] = object.look(); });
}

void MirrorStage::show(std::span<const Happening> happenings, PassShown shown) {
    for (const Happening& happening : happenings) follow(happening);
    if (_difference.empty()) compare();
    // Only stored here, so the pass stays unfinished for the board until `release` calls it.
    _shown = shown;
}

void MirrorStage::follow(const Happening& happening) {
    using namespace happened;
    const auto* what = &happening.what;
    if (const auto* added = std::get_if<Added>(what)) _pieces[added->piece.id] = added->piece;
    if (const auto* changed = std::get_if<Changed>(what)) update(changed->piece);
    if (const auto* hit = std::get_if<ModifierHit>(what)) update(hit->piece);
    if (const auto* removed = std::get_if<Removed>(what)) _pieces.erase(removed->piece);
    // An undo refills the whole map from the board as it is now.
    if (std::holds_alternative<Undone>(*what)) showBoard(*_board);
    // Without the `contains` check, `[]` would insert an empty look for an unknown piece.
    if (const auto* moved = std::get_if<Moved>(what);
        moved && moved->motion != Motion::Pulled && _pieces.contains(moved->piece))
        _pieces[moved->piece].cell = moved->path.back().cell();
    if (const auto* hit = std::get_if<happened::Hit>(what)) {
        update(hit->piece);
        if (hit->gone) _pieces.erase(hit->piece.id);
    }
    if (const auto* morphed = std::get_if<Morphed>(what)) {
        // Erase first: if both ids were equal, the other order would drop the new look.
        _pieces.erase(morphed->before);
        _pieces[morphed->piece.id] = morphed->piece;
    }
}

// Takes over the new look of a piece, but leaves the piece in its cell.
void MirrorStage::update(const PieceLook& look) {
    const auto known = _pieces.find(look.id);
    if (known == _pieces.end()) return;
    // Keeping the old cell means a move that was never announced shows up as a difference.
    const Cell cell = known->second.cell;
    known->second = look;
    known->second.cell = cell;
}

void MirrorStage::compare() {
    std::size_t count = 0;
    _board->forEachObject([&](const GameObject& object) {
        ++count;
        const auto seen = _pieces.find(object.id());
        if (seen == _pieces.end())
            _difference = "the stage never heard of " + describe(object.look());
        else if (!lookAlike(seen->second, object.look()))
            _difference = "the stage shows " + describe(seen->second) + " for " + describe(object.look());
    });
    // Every board piece was found by now, so a differing count, say 5 against 6, means leftovers
    // in the map.
    if (_difference.empty() && count != _pieces.size())
        for (const auto& [id, look] : _pieces)
            if (const GameObject* object = _board->find(id); !object || !object->isOnBoard())
                _difference = "the stage still shows " + describe(look);
    if (!_difference.empty()) _difference += " in \"" + _board->getCurrentState() + '"';
}

}  // namespace test
