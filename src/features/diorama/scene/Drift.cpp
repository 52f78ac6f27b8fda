// Small moving things that keep a scene alive: ripples, glints, snow, petals, smoke, fireflies, birds.
//
//     {"cls": "Drift", "texture": "diorama_flake", "area": [0, 0, 640, 900], "count": 60, "life": [7, 11],
//      "sizes": [0.3, 0.8], "velocity": [-9, 44], "wander": 14, "spin": 0, "flutter": false}
//
// Each of them fades in somewhere in the area, drifts, fades out and begins again. Unlike particles, all are
// already visible in the first frame, and nothing is created or freed while they run.
#include "runtime/Runtime.h"
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"
#include "runtime/layout/LayoutElement.h"

namespace game {
namespace {

class Drift : public rt::Container {
public:
    explicit Drift(rt::LayoutElement& element)
        : _area(element.takeRect("area").value_or(rt::Rect())),
          _life(element.takePoint("life").value_or(rt::Point{2, 4})),
          _sizes(element.takePoint("sizes").value_or(rt::Point{1, 1})),
          _velocity(element.takePoint("velocity").value_or(rt::Point())),
          _wander(element.take("wander").toFloat()), _spin(element.take("spin").toFloat()),
          _flutters(element.take("flutter").toBool()) {
        setTouchable(false);
        const rt::Texture texture = element.takeTexture();
        for (int left = std::min(element.take("count").toInt(), MOST_MOTES); left > 0; --left) {
            Mote& mote = _motes.emplace_back(&add<rt::Image>(texture));
            mote.image->alignPivot();
            restart(mote);
            mote.age = between({0, mote.life});
        }
        advance(0);
        everyFrame([this](double seconds) { advance(float(seconds)); });
    }

    rt::Rect boundsUnder(const rt::Matrix& fromOwnSpace) const override {
        return fromOwnSpace.apply(rt::Rect());
    }

private:
    static constexpr int MOST_MOTES = 400;

    struct Mote {
        rt::Image* image;
        rt::Point start{};
        float age = 0, life = 1, size = 1, phase = 0;
    };

    float between(rt::Point range) { return float(_random.between(range.x, range.y)); }

    void restart(Mote& mote) {
        mote = {.image = mote.image,
                .start = {between({_area.x, _area.right()}), between({_area.y, _area.bottom()})},
                .life = std::max(between(_life), 0.1f),
                .size = between(_sizes),
                .phase = between({0, 2 * rt::PI})};
    }

    void advance(float seconds) {
        for (Mote& mote : _motes) {
            if ((mote.age += seconds) >= mote.life) restart(mote);
            const float turn = mote.phase + mote.age;
            const rt::Point astray{std::sin(1.3f * turn), 0.6f * std::cos(1.7f * turn)};
            mote.image->setPosition(mote.start + _velocity * mote.age + astray * _wander);
            mote.image->setAlpha(1.6f * std::sin(rt::PI * mote.age / mote.life));
            mote.image->setScale(mote.size, mote.size * (_flutters ? 0.65f + 0.45f * std::sin(7 * turn) : 1));
            if (_spin != 0) mote.image->setRotation(_spin * turn);
        }
    }

    rt::Rect _area;
    rt::Point _life, _sizes;  // minimum and maximum
    rt::Point _velocity;
    float _wander, _spin;
    bool _flutters;
    rt::Random _random{rt::runtime().random().next()};
    std::vector<Mote> _motes;
};

const rt::LayoutClasses::Entry ENTRY{"Drift",
                                     [](rt::LayoutElement& element) { return rt::make<Drift>(element); }};

}  // namespace
}  // namespace game
