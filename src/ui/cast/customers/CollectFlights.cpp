#include "ui/cast/customers/CollectFlights.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/device/DevicePerformanceCapabilities.h"
#include "ui/cast/customers/ObjectiveView.h"
#include "ui/cast/customers/PiecePicture.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/Ribbon.h"

namespace game {
namespace {

namespace ease = rt::ease;
using rt::Point;

constexpr double SECONDS_PER_PIXEL = 0.0011 / GameConfig::JUICE_SHOT_SPEED;
constexpr double LATE_APPEAR_DELAY = 0.14;
constexpr double BULGE_SECONDS = 0.6, REVEAL_SECONDS = 1.2;
constexpr rt::Name REVEALED_TYPES[] = {"popsicle", "popsicle_other", "skidder"};

constexpr float LANDING_SIZE = 36;  // fits into a glass
constexpr Point OVER_THE_RIM{34, -52};
constexpr float RIBBON_WIDTH = 46;
constexpr float WAITING_SPREAD = 70;
constexpr float THROW_HEIGHT = 220;
constexpr double HOP_SECONDS = 0.35;

float between(double low, double high) {
    return float(rt::runtime().random().between(low, high));
}

// One collected piece. If its customer has not arrived yet, or is drinking, it lies on the counter and hops
// into the glass later.
class Shot : public rt::Container {
public:
    struct Sky {
        rt::Weak<ParticleField> particles;
        rt::Weak<rt::Container> ribbons;
        rt::Name rig;
    };

    Shot(const CollectFlights::Collected& collected, ObjectiveView& view, Sky sky)
        : _collected(collected), _shot(definition().effectData[GameObjectDef::JUICE_SHOT]), _view(view),
          _sky(std::move(sky)) {}

    void launch();
    bool isFor(const ObjectiveView& view) const { return _view.get() == &view; }

private:
    const GameObjectDef& definition() const { return *_collected.piece.definition; }
    std::vector<rt::Name> presets(rt::Name key) const;
    void burst(rt::Name key) const;
    float landingScale() const {
        return LANDING_SIZE / std::max({localBounds().width, localBounds().height, LANDING_SIZE});
    }

    Point spotInTheGlass() const;
    Point spotOnTheCounter() const;

    void addPicture();
    void addShotImage(rt::Name texture);
    void bulge();
    void reveal();
    void fly();
    void throwAtMark();
    void startTrail();
    void waitOnTheCounter();
    void hopIn();
    void land();

    CollectFlights::Collected _collected;
    PieceData _shot;
    rt::Weak<ObjectiveView> _view;
    Sky _sky;
    ParticleEffects::Emitters _trail;
    rt::Handle _waiting;
};

std::vector<rt::Name> Shot::presets(rt::Name key) const {
    return (_shot[key].isRecord() ? _shot[key][_sky.rig] : _shot[key]).asNames();
}

void Shot::burst(rt::Name key) const {
    _sky.particles.with([&](ParticleField& field) {
        Singleton::particleEffects().executePresetEffects(field, position(), presets(key));
    });
}

Point Shot::spotInTheGlass() const {
    return parent()->globalToLocal(_view.get()->getObjectiveGlobalPoint(&definition()));
}

Point Shot::spotOnTheCounter() const {
    const Point aside{between(-WAITING_SPREAD, WAITING_SPREAD), between(-4, 4)};
    return parent()->globalToLocal(_view.get()->getWaitingGlobalPoint()) + aside;
}

void Shot::launch() {
    setName("collectShot");
    setPosition(parent()->globalToLocal(_collected.start));
    setVisible(false);
    if (!_shot.given()) return waitOnTheCounter();

    addPicture();
    const bool bulges = numChildren() > 0 && definition().type == "muffin";
    const bool isRevealed = numChildren() > 0 && std::ranges::count(REVEALED_TYPES, definition().type) > 0;
    const double appearDelay = _collected.offset < 0 ? LATE_APPEAR_DELAY : _collected.offset;
    after(appearDelay, [this, bulges, isRevealed] {
        setVisible(true);
        if (bulges) bulge();
        if (isRevealed) reveal();
    });
    after(appearDelay + (bulges ? BULGE_SECONDS : 0) + (isRevealed ? REVEAL_SECONDS : 0), [this] { fly(); });
}

void Shot::addPicture() {
    const rt::Name asset = _shot["asset"].asName();
    if (_collected.target == "spinach") return addShotImage("spinach_shot");
    if (asset != "sprite") return addShotImage(asset);

    if (_collected.piece.modifier != ModifierType::NONE)
        addChild(pictureOfPiece(_collected.target));
    else
        addChild(pictureOfPiece(_collected.piece.textureName(), &definition()));
}

void Shot::addShotImage(rt::Name texture) {
    if (!Singleton::assetManager().hasTexture(texture)) return;
    const auto option = [this](rt::Name key, float otherwise) {
        const float given = float(_shot["options"][key].asNumber());
        return given != 0 ? given : otherwise;
    };
    const float size = between(0.8, 1.5);
    rt::Container& image = addChild(pictureOfPiece(texture));
    image.setScale(option("scaleX", size), option("scaleY", size));
    image.setAlpha(option("alpha", 1));
}

void Shot::bulge() {
    tween(childAt(0), 0.15).scale(1.5f).ease(ease::SineInOut).repeat(2).yoyo();
    tween(childAt(0), 0.7).scale(1).ease(ease::SineInOut).delay(0.7);
}

void Shot::reveal() {
    if (presets("reveal_emitter_keys").empty()) return;
    after(0.05, [this] { burst("reveal_emitter_keys"); });
    tween(childAt(0), 1.2).scale(2).ease(ease::elastic(rt::Ease::Mode::Out, 2, 0.4f));
    tween(childAt(0), 0.7).scale(0.5f).delay(0.8);
}

void Shot::fly() {
    const rt::Ref<ObjectiveView> view = _view.lock();
    if (!view) return dispose();
    if (_collected.mark) return throwAtMark();

    const bool early = !view->hasArrived();
    const Point end = early ? spotOnTheCounter() : spotInTheGlass();

    // The piece rises above its target and drops in, from the side that it came from.
    const float distance = (end - position()).length();
    const auto [start, first, second, mark] = ObjectiveView::getTweenPath(distance, position(), end);
    const Point overTheRim = mark + Point{std::copysign(OVER_THE_RIM.x, second.x - mark.x), OVER_THE_RIM.y};
    const std::optional<Point> wayPoint = view->getWayPoint(mark);
    const double seconds = distance * SECONDS_PER_PIXEL;

    startTrail();
    after(seconds * 0.7, [this, left = seconds * 0.3] {
        ParticleEffects::removePresetEffects(std::exchange(_trail, {}));  // the trail would hide the glass
        tween(left).scale(landingScale()).ease(ease::QuadIn);
    });
    tween(seconds)
        .along(wayPoint ? rt::Path::through({start, *wayPoint, mark})
                        : rt::Path::through({start, first, second, overTheRim, mark}))
        .turning(rt::PI / 2)
        .ease(ease::QuadInOut)
        .then([this, early] { early ? waitOnTheCounter() : land(); });
}

void Shot::throwAtMark() {
    const Point end = parent()->globalToLocal(*_collected.mark);
    const Point apex{(x() + end.x) / 2, std::min(y(), end.y) - THROW_HEIGHT};
    const double seconds = _collected.secondsToMark;
    startTrail();
    tween(seconds / 2).scale(1.5f).repeat(1).yoyo();
    tween(seconds)
        .along(rt::Path::bezier({position(), apex, end}))
        .rotation(2 * rt::PI)
        .ease(ease::Linear)
        .then([this] {
            burst("burst_emitter_keys");
            _view.with([this](ObjectiveView& view) { view.animateObjectCollected(&definition()); });
            dispose();
        });
}

void Shot::startTrail() {
    if (!Singleton::devicePerformanceCapabilities().PARTICLES_ENABLED) return;
    _sky.particles.with([this](ParticleField& field) {
        _trail = Singleton::particleEffects().trail(field, *this, presets("emitter_keys"));
    });
    const rt::Color color =
        rt::Color(definition().effectData[GameObjectDef::EFFECT_COLOR].asNumber(rt::WHITE));
    _sky.ribbons.with([&](rt::Container& ribbons) { ribbons.add<Ribbon>(*this, color, RIBBON_WIDTH); });
}

void Shot::waitOnTheCounter() {
    tween(0.25).rotation(between(-0.4, 0.4));
    _waiting = everyFrame([this](double) {
        if (!_view) return dispose();
        if (!_view.get()->canCollect()) return;
        _waiting.cancel();
        after(between(0.1, 0.4), [this] { hopIn(); });
    });
}

void Shot::hopIn() {
    if (!_view) return dispose();
    const Point end = spotInTheGlass();
    const Point apex{(position().x + end.x) / 2, end.y + 2 * OVER_THE_RIM.y};
    tween(HOP_SECONDS).along(rt::Path::bezier({position(), apex, end})).ease(ease::Linear).then([this] {
        land();
    });
}

void Shot::land() {
    if (_view && !_view.get()->canCollect()) {
        tween(HOP_SECONDS).position(spotOnTheCounter()).ease(ease::BounceOut).then([this] {
            waitOnTheCounter();
        });
        return;
    }
    burst("burst_emitter_keys");
    _view.with([this](ObjectiveView& view) { view.animateObjectCollected(&definition()); });
    dispose();
}

}  // namespace

void CollectFlights::build() {
    Container::build();
    setName("collectFlights");
    setTouchable(false);
    _ribbons = &add<rt::Container>();
    _particles = &add<ParticleField>();
    _particles->run(ParticleField::BOARD);
}

void CollectFlights::collectObject(const Collected& collected, ObjectiveView& view) {
    add<Shot>(collected, view, Shot::Sky{_particles, _ribbons, _rig}).launch();
}

void CollectFlights::callOff(const ObjectiveView& view) {
    for (const rt::Ref<rt::DisplayObject>& child : std::vector(children()))
        if (const auto* shot = dynamic_cast<const Shot*>(child.get()); shot && shot->isFor(view))
            child->dispose();
}

}  // namespace game
