#include "ui/boardview/sprites/SpecialSprite.h"

#include "board/definitions/GameObjectType.h"
#include "runtime/clock/Tween.h"

namespace game {
namespace {

constexpr float AURA_SIDE = 86, PLATE_SIDE = 72, FRUIT_SIDE = 46, WHOLE_SIDE = 68;
constexpr double BEAT_SECONDS = 0.45, TURN_SECONDS = 7;

struct Strain {
    rt::Name type;
    float scaleX, scaleY;
};
constexpr Strain STRAINS[] = {{GameObjectType::ROW_BREAKER, 1.13f, 0.97f},
                              {GameObjectType::COLUMN_BREAKER, 0.97f, 1.13f},
                              {GameObjectType::X_BREAKER, 1.08f, 1.08f},
                              {GameObjectType::BOMB_BREAKER, 1.08f, 1.08f}};

rt::Tween& toAndFro(rt::Tween& tween) {
    return tween.ease(rt::ease::SineInOut).endless().yoyo();
}

}  // namespace

void SpecialSprite::setSprite(rt::Container& into) const {
    const rt::Name fruit = model().definition->textures["fruit"].asName();
    addPicture(into, "special_aura", AURA_SIDE);
    greyInEditor(addPicture(into, model().textureName(), fruit.empty() ? WHOLE_SIDE : PLATE_SIDE));
    if (!fruit.empty()) greyInEditor(addPicture(into, fruit, FRUIT_SIDE));
}

void SpecialSprite::startIdling(rt::Container& pictures) {
    rt::DisplayObject &aura = pictures.childAt(0), &body = pictures.childAt(1);
    toAndFro(tween(aura, 2 * BEAT_SECONDS)).scale(aura.scale() * 0.88f);

    const Strain* strain = std::ranges::find(STRAINS, model().type(), &Strain::type);
    if (strain == std::end(STRAINS)) {
        body.setRotation(-0.07f);
        toAndFro(tween(body, 2 * BEAT_SECONDS)).rotation(0.07f);
        return;
    }
    toAndFro(tween(body, BEAT_SECONDS)).scale(body.scaleX() * strain->scaleX, body.scaleY() * strain->scaleY);
    if (model().type() == GameObjectType::BOMB_BREAKER)
        tween(body, TURN_SECONDS).rotation(2 * rt::PI).ease(rt::ease::Linear).endless();
}

}  // namespace game
