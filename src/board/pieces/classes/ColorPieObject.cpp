#include "board/pieces/classes/ColorPieObject.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {
namespace {

unsigned sliceOf(Color color) {
    return 1u << unsigned(color);
}

Color pickMissingColor(const GameObject& pie) {
    FixedList<Color, ColorConfig::MATCH_COLORS.size()> missing;
    for (const Color color : ColorConfig::MATCH_COLORS)
        if (ColorPieObject::lacksSlice(pie, color)) missing.push_back(color);
    return missing.empty() ? Color::NONE : pie.board().random().pick(missing);
}

void burst(GameObject& pie) {
    pie.exploded = true;
    ++pie.explodeCount;
    pie.doViewExplode();
    pie.board().show(pie.animationOffset(), happened::Sound{"hm_sfx_drink_tray_explode"});
    ObjectBreakerUtil::breakAllWithTime(pie);
}

}  // namespace

bool ColorPieObject::isPie(const GameObject& piece) {
    return piece.is(GameObjectType::COLOR_PIE) || piece.is(GameObjectType::COLOR_PIE_5);
}

bool ColorPieObject::lacksSlice(const GameObject& pie, Color color) {
    if (color == Color::PURPLE && pie.is(GameObjectType::COLOR_PIE_5)) return false;
    return isMatchColor(color) && !(pie.state.variant & sliceOf(color));
}

void ColorPieObject::explodeWithColor(GameObject& pie, Color color, double time) {
    if (color == Color::RANDOM) color = pickMissingColor(pie);
    if (!pie.isOnBoard() || !lacksSlice(pie, color)) return;

    pie.state.variant |= sliceOf(color);
    pie.setAnimationOffset(time);
    ++pie.explodeCount;
    pie.explodeComponents();
    if (pie.layerCount() == 0) return burst(pie);
    pie.doViewExplode();
    pie.board().show(time, happened::Sound{"hm_sfx_drink_tray_fill"});
}

void ColorPieObject::create(GameObject& pie, const CreateData&) const {
    pie.explodeNum = pie.is(GameObjectType::COLOR_PIE_5) ? 5 : 6;
}

void ColorPieObject::explode(GameObject& pie, const Hit& hit) const {
    if (pie.hasModifier(ModifierType::CAGE) || pie.hasModifier(ModifierType::CRYO_CHAMBER))
        PieceClass::explode(pie, hit);
    else if (hit.explodeSource)
        explodeWithColor(pie, hit.explodeSource->color());
}

void ColorPieObject::onExplode(GameObject& pie, GameObject& source) const {
    if (!pie.isNearbyExplosion(source)) return;
    if (!pie.hasModifier(ModifierType::CAGE) && !pie.hasModifier(ModifierType::CRYO_CHAMBER))
        explodeWithColor(pie, source.color());
    else if (pie.breakable())
        pie.explodeModifier();
}

}  // namespace game
