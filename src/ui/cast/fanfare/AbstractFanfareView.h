#pragma once
#include "runtime/rig/Armature.h"
#include "ui/cast/fanfare/FanfareKind.h"

namespace game {

class ParticleField;

// A show on the level screen after a win: an entrance, and then a loop until the view ends.
class AbstractFanfareView : public rt::Container {
public:
    static rt::Ref<AbstractFanfareView> of(FanfareKind);  // null for None

    virtual void init(rt::Point stop);  // `stop`: the middle of the counter
    virtual void startAnimation(ParticleField&) = 0;
    virtual bool displayOnTopLayer() const { return true; }  // false if it is behind the counter

    rt::Name armatureName() const { return _armatureName; }
    rt::Armature* armature() const { return _armature; }  // after init

protected:
    explicit AbstractFanfareView(FanfareKind kind) : _armatureName(armatureOf(kind)) {}

    void play(rt::Name entrance, rt::Name loop, rt::Name music);
    void moveToStop();

    rt::Point _stop;

private:
    rt::Name _armatureName;
    rt::Armature* _armature = nullptr;
};

}  // namespace game
