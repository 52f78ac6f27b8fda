#pragma once
#include "ui/boardview/sprites/components/ViewComponent.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

// The particles of a piece, described by these keys:
//
// - "on_explode", "on_explode_advance", "on_post_move": lists of presets
// - "layerEffects" (which keep running), "layerExplode": {hits: {"emitterKey": preset}}
// - "on_explode_bezier": a list of paths; "on_spawn_from": {"source": type of piece, "effect": presets}
// - "finalExplodeOnly": if true, only the last hit shows particles
// - "ambient", or any other key: the name of a built-in effect, such as "fuse" or "portalInlet"
class ParticleComponent : public ViewComponent {
public:
    using ViewComponent::ViewComponent;

    void initForBreaker(PieceData record) { _record = record["particle"]; }
    bool showsHits() const { return _record["on_explode"].given(); }  // replaces the usual juice or crumbs
    void setVisibility(bool);                                         // applies to emitters that keep running
    void burstForHit(int explodeCount);

    void addEmitter(rt::Name key, rt::Point offset = {});  // the emitter follows the sprite
    void addEmitters(PresetKeys, rt::Point offset = {});
    void removeEmitter(rt::Name key);
    void removeEmitters(PresetKeys);

    void enterPlay() override;
    void postMoveFX() override;

private:
    struct Kept {
        rt::Name key;
        rt::Ref<ParticleEmitter> emitter;
    };

    void ending() override;
    bool names(rt::Name builtInEffect) const;
    void startPassiveParticles();
    void startPortal(bool inlet);
    void burstAtSource() const;
    void updateFuseEmitter(int explodeCount);
    void applyLayerEffects(int explodeCount);
    void burstAlongPaths(rt::Point at) const;

    std::vector<Kept> _emitters;
    rt::Ref<ParticleEmitter> _portalLine;
    bool _visible = true;
};

}  // namespace game
