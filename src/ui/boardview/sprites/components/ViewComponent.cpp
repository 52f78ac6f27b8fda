#include "ui/boardview/sprites/components/ViewComponent.h"

#include "ui/boardview/sprites/GameSprite.h"
#include "ui/boardview/sprites/components/FrameReelComponent.h"
#include "ui/boardview/sprites/components/ParticleComponent.h"
#include "ui/boardview/sprites/components/SmallComponents.h"

namespace game {

rt::Ref<ViewComponent> ViewComponent::create(ComponentType type, GameSprite& view) {
    const PieceData record = view.model().definition->components[nameOf(type)];
    switch (type) {
    case ComponentType::PARTICLE: return rt::make<ParticleComponent>(type, view, record);
    case ComponentType::FRAME_REEL: return rt::make<FrameReelComponent>(type, view, record);
    case ComponentType::ANIMATED_EFFECT: return rt::make<AnimatedEffectComponent>(type, view, record);
    case ComponentType::BULGE_EFFECT: return rt::make<BulgeEffectComponent>(type, view, record);
    case ComponentType::SFX: return rt::make<SFXComponent>(type, view, record);
    case ComponentType::VIEW_TEXT: return rt::make<ViewTextComponent>(type, view, record);
    default: return nullptr;
    }
}

void ViewComponent::setActive(bool active) {
    if (std::exchange(_active, active) != active) activeChanged();
}

const PieceLook& ViewComponent::piece() const {
    return _view.model();
}

PieceData ViewComponent::entryFor(PieceData byHitCount, int explodeCount) {
    return byHitCount.given() ? byHitCount[rt::Name::of(std::to_string(explodeCount))] : PieceData();
}

}  // namespace game
