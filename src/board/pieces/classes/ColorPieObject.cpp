#include "board/pieces/classes/ColorPieObject.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

unsigned sliceOf(Color color) {
    return 1u << unsigned(color);
}

bool hasSliceFor(const GameObject& pie, Color color) {
    return isMatchColor(color) && (color != Color::PURPLE || !pie.is(GameObjectType::COLOR_PIE_5));
}

Color pickMissingColor(const GameObject& pie) {
    FixedList<Color, ColorConfig::MATCH_COLORS.size()> missing;
    for (const Color color : ColorConfig::MATCH_COLORS)
        if (ColorPieObject::lacksSlice(pie, color)) missing.push_back(color);
    return missing.empty() ? Color::NONE : pie.board().random().pick(missing);
}

bool isFull(const GameObject& pie) {
    return std::popcount(pie.state.variant) >= pie.explodeNum;
}

// Filling a slice is an ordinary hit, which a cage or a chamber takes in place of the pie. `exploded` would
// keep off all further hits of this pass, so it is cleared: one pass may fill several slices.
void fill(GameObject& pie, Color color, double time) {
    pie.state.variant |= sliceOf(color);
    pie.definition().pieceClass->PieceClass::explode(pie, {time});
    if (!pie.isOnBoard()) return;
    pie.exploded = false;
    pie.showChange(time);
}

}  // namespace

bool ColorPieObject::isPie(const GameObject& piece) {
    return piece.is(GameObjectType::COLOR_PIE) || piece.is(GameObjectType::COLOR_PIE_5);
}

bool ColorPieObject::lacksSlice(const GameObject& pie, Color color) {
    return hasSliceFor(pie, color) && !(pie.state.variant & sliceOf(color));
}

void ColorPieObject::explodeWithColor(GameObject& pie, Color color, double time) {
    if (color == Color::RANDOM) color = pickMissingColor(pie);
    if (!pie.isOnBoard() || !hasSliceFor(pie, color)) return;
    if (lacksSlice(pie, color) || isFull(pie)) fill(pie, color, time);
    pie.explodeComponents();
}

void ColorPieObject::create(GameObject& pie, const CreateData&) const {
    pie.explodeNum = pie.is(GameObjectType::COLOR_PIE_5) ? 5 : 6;
}

void ColorPieObject::explode(GameObject& pie, const Hit& hit) const {
    if (hit.explodeSource) explodeWithColor(pie, hit.explodeSource->color());
}

// Replaces PieceClass::doExplode, so a pie counts for no goal, and a hit on a pie does not affect the pieces
// beside it. A full pie breaks the whole board.
void ColorPieObject::doExplode(GameObject& pie, rt::Name) const {
    Board& board = pie.board();
    if (pie.layerCount() > 0)
        return board.show(pie.animationOffset(), happened::Sound{"hm_sfx_drink_tray_fill"});
    pie.explodeCount = pie.explodeNum + 1;
    pie.removeReference();
    board.show(pie.animationOffset(), happened::Sound{"hm_sfx_drink_tray_explode"});
    ObjectBreakerUtil::breakAllWithTime(pie);
}

// If a cage took some of a pie's hits, the pie can be full and not burst. It then gets another hit after each
// cascade.
void ColorPieObject::hear(GameObject& pie, Moment moment) const {
    if (moment != Moment::ReduceComplete || !isFull(pie)) return;
    explodeWithColor(pie, Color::RED);
    if (!pie.isOnBoard()) pie.board().resettle();
}

void ColorPieObject::onExplode(GameObject& pie, GameObject& source) const {
    if (!pie.isNearbyExplosion(source)) return;
    if (!pie.hasModifier(ModifierType::CAGE) && !pie.hasModifier(ModifierType::CRYO_CHAMBER))
        explodeWithColor(pie, source.color());
    else if (pie.breakable())
        pie.explodeModifier();
}

}  // namespace game
