#include "ui/cast/fanfare/AbstractFanfareView.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Stage.h"
#include "services/Singleton.h"
#include "services/sound/Sounds.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"
#include "ui/effects/armatures/SkeletonAnimationName.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

namespace names = SkeletonAnimationName;

class DanceView : public AbstractFanfareView {
public:
    void init(rt::Point stop) override {
        AbstractFanfareView::init(stop);
        setY(stop.y - _lift);
    }
    void startAnimation(ParticleField& field) override {
        Singleton::particleEffects().confettiEffect(field);
        play(names::SOLOMIR_ENTER, names::SOLOMIR_DANCE_LOOP, _music);
    }

protected:
    // `lift`: height of the armature's origin above the counter.
    DanceView(FanfareKind kind, rt::Name music, float lift = 0)
        : AbstractFanfareView(kind), _music(music), _lift(lift) {}

private:
    rt::Name _music;
    float _lift;
};

struct BibboDanceView : DanceView {
    BibboDanceView() : DanceView(FanfareKind::BibboDance, Sounds::MUSIC_WIN_DANCING_BIBBO) {}
};

struct VessaDanceView : DanceView {
    VessaDanceView() : DanceView(FanfareKind::VessaDance, Sounds::MUSIC_WIN_DANCING_VESSA, 121) {}
};

struct RaskoDanceView : DanceView {
    RaskoDanceView() : DanceView(FanfareKind::RaskoDance, Sounds::MUSIC_RASKO_POLKA_DANCE, 118) {}
};

// Tarvold comes up from behind the counter.
struct TarvoldDanceView : DanceView {
    TarvoldDanceView() : DanceView(FanfareKind::TarvoldDance, Sounds::MUSIC_WIN_DANCING_TARVOLD) {}

    void init(rt::Point stop) override { AbstractFanfareView::init(stop); }
    bool displayOnTopLayer() const override { return false; }
    void startAnimation(ParticleField& field) override {
        DanceView::startAnimation(field);
        moveToStop();
    }
};

// The disco ball drops from above, into a spotlight.
class DiscoBallView : public AbstractFanfareView {
public:
    DiscoBallView() : AbstractFanfareView(FanfareKind::DiscoBall) {}

    void init(rt::Point stop) override {
        AbstractFanfareView::init(stop);
        setY(stop.y - armature()->height());
    }
    void startAnimation(ParticleField& field) override {
        const rt::Size stage = rt::runtime().stage().size();
        const rt::Point lamp = field.globalToLocal({stage.width / 2, stage.height * 0.17f});
        _spotlight = Singleton::particleEffects().createPresetEffects(field, lamp, {"solomirSpotlight_all"});
        if (parent()) setX(parent()->globalToLocal({stage.width / 2, 0}).x);
        moveToStop();
        play(names::DISCOBALL_ENTER, names::DISCOBALL_LOOP, Sounds::MUSIC_DANCING_SOLOMIR);
    }

private:
    void ending() override { ParticleEffects::removePresetEffects(_spotlight); }

    ParticleEffects::Emitters _spotlight;
};

}  // namespace

FanfareKind drawFanfare(rt::Name levelMode) {
    using enum FanfareKind;
    static constexpr FanfareKind FANFARES[] = {RaskoDance, VessaDance, TarvoldDance, BibboDance};
    if (levelMode == "order_fulfillment") return rt::runtime().random().pick(FANFARES);
    return levelMode == "clear_tiles" || levelMode == "collect_target" ? DiscoBall : None;
}

rt::Name armatureOf(FanfareKind kind) {
    switch (kind) {
    case FanfareKind::RaskoDance: return names::RASKO_WIN;
    case FanfareKind::VessaDance: return names::VESSA_WIN;
    case FanfareKind::TarvoldDance: return names::TARVOLD_DANCE;
    case FanfareKind::BibboDance: return names::BIBBO_DANCE;
    case FanfareKind::DiscoBall: return names::DISCOBALL;
    case FanfareKind::None: break;
    }
    return {};
}

rt::Ref<AbstractFanfareView> AbstractFanfareView::of(FanfareKind kind) {
    switch (kind) {
    case FanfareKind::RaskoDance: return rt::make<RaskoDanceView>();
    case FanfareKind::VessaDance: return rt::make<VessaDanceView>();
    case FanfareKind::TarvoldDance: return rt::make<TarvoldDanceView>();
    case FanfareKind::BibboDance: return rt::make<BibboDanceView>();
    case FanfareKind::DiscoBall: return rt::make<DiscoBallView>();
    case FanfareKind::None: break;
    }
    return nullptr;
}

void AbstractFanfareView::init(rt::Point stop) {
    _stop = stop;
    _armature = &addChild(Singleton::skeletonAnimationManager().createArmatureOrStandIn(_armatureName));
    setName("fanfare");
    setTouchable(false);
    setAlpha(0);
    setPosition(stop.x, stop.y + _armature->height());
}

void AbstractFanfareView::play(rt::Name entrance, rt::Name loop, rt::Name music) {
    setAlpha(1);
    _armature->gotoAndPlay(entrance, {.playTimes = 1});
    once(*_armature, rt::COMPLETE, [this, loop] { _armature->gotoAndPlay(loop, {.playTimes = 0}); });
    bus().send(Sounds::SOUND_NOTIFICATION, {.soundName = std::string(music), .soundMultiple = false});
}

void AbstractFanfareView::moveToStop() {
    tween(0.3).y(_stop.y);
}

}  // namespace game
