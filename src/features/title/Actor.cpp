#include "features/title/Actor.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Image.h"
#include "runtime/layout/LayoutElement.h"
#include "runtime/touch/Touch.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "ui/effects/armatures/SkelrigElement.h"

namespace game {
namespace {

constexpr rt::Name IDLE = "idle", WALK = "walk", CHEER = "happy";
constexpr float WALKING_SPEED = 100;  // at this speed the feet do not slide
constexpr double CHEER_SECONDS = 1.6;
constexpr double SHORTEST_REST = 5, LONGEST_REST = 13;
constexpr double SECONDS_AWAY = 2.5;

const rt::LayoutClasses::Entry ENTRY{
    "Actor", [](rt::LayoutElement& element) {
        return rt::make<Actor>(Actor::Role{element.take("rig").toString(), element.take("shadow").toFloat(),
                                           element.take("stroll").toFloat()});
    }};

}  // namespace

void Actor::build() {
    Container::build();
    _body = &add<rt::Container>();
    auto& shadow = _body->add<rt::Image>(Singleton::assetManager().getTexture("ground_shadow"));
    shadow.alignPivot();
    shadow.setScale(_role.shadowWidth / shadow.width());
    _figure = &_body->add<SkelrigElement>(_role.rig, nullptr, SkelrigElement::Load::Yes);
    on(*this, rt::TAPPED, [this] { cheer(); });

    _body->setX(_role.stroll);
    _role.stroll == 0 ? idle() : walkTo(0);
}

void Actor::play(rt::Name state) {
    _act.end();
    _doing = state;
    _figure->seekAndPlay(state);
}

void Actor::idle() {
    play(IDLE);
    rt::Random& random = rt::runtime().random();
    _figure->setTimeScale(random.between(0.85, 1.15));  // so that the cast do not breathe in step
    if (_body->x() != 0) {
        _act.after(SECONDS_AWAY, [this] { walkTo(0); });
        return;
    }
    const bool wanders = _role.stroll != 0 && random.chance(0.6);
    _act.after(random.between(SHORTEST_REST, LONGEST_REST),
               [this, wanders] { wanders ? walkTo(_role.stroll) : cheer(); });
}

void Actor::cheer() {
    if (_doing == CHEER) return;
    play(CHEER);
    _act.after(CHEER_SECONDS, [this] { idle(); });
}

void Actor::walkTo(float x) {
    play(WALK);
    _figure->setTimeScale(1);
    _figure->setScaleX(x > _body->x() ? -1 : 1);  // the cast is drawn walking to the left
    _act.tween(*_body, std::abs(x - _body->x()) / WALKING_SPEED).x(x).ease(rt::ease::Linear).then([this] {
        idle();
    });
}

}  // namespace game
