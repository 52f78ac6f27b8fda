#include "ui/effects/particles/Ribbon.h"

#include "runtime/display/Container.h"
#include "runtime/paint/Painter.h"

namespace game {

Ribbon::Ribbon(rt::DisplayObject& leader, rt::Color color, float width, double tailSeconds)
    : _leader(leader), _color(color), _width(width), _tailSeconds(tailSeconds) {}

void Ribbon::build() {
    DisplayObject::build();
    setTouchable(false);
    everyFrame([this](double seconds) { advance(seconds); });
}

void Ribbon::advance(double seconds) {
    _now += seconds;
    std::erase_if(_marks, [this](const Mark& mark) { return _now - mark.time > _tailSeconds; });
    const rt::DisplayObject* leader = _leader.get();
    if (!leader || !leader->parent()) {
        if (_marks.empty()) removeFromParent();
        return;
    }
    const rt::Point at = leader->localTo(*this, leader->pivot());
    if (_marks.empty() || (at - _marks.back().at).length() > 1) _marks.push_back({at, _now});
}

void Ribbon::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    constexpr auto INHERIT = rt::BlendMode::Inherit;
    drawBand(painter, toScreen, look * rt::Look{0.95f, _color, INHERIT}, _width * 0.7f);
    drawBand(painter, toScreen, look * rt::Look{0.8f, rt::mix(_color, rt::WHITE, 0.75f), INHERIT},
             _width * 0.25f);
}

// The band is brightest along its middle and transparent at both edges. It gets thinner and paler with age.
void Ribbon::drawBand(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look,
                      float halfWidth) const {
    struct Rib {
        rt::Painter::Corner left, middle, right;
    };
    const auto ribAt = [&](std::size_t i) {
        const rt::Point way = _marks[std::min(i + 1, _marks.size() - 1)].at - _marks[i > 0 ? i - 1 : 0].at;
        const float youth = i == 0 ? 0 : 1 - float((_now - _marks[i].time) / _tailSeconds);
        const float reach = halfWidth * (0.35f + 0.65f * youth) / std::max(way.length(), 1.f);
        const rt::Point across{-way.y * reach, way.x * reach};
        const rt::Look clear{0, look.tint, look.blend}, lit{look.alpha * youth, look.tint, look.blend};
        return Rib{{_marks[i].at + across, clear}, {_marks[i].at, lit}, {_marks[i].at - across, clear}};
    };
    for (std::size_t i = 1; i < _marks.size(); ++i) {
        const Rib back = ribAt(i - 1), front = ribAt(i);
        painter.fill({back.left, back.middle, front.middle, front.left}, toScreen);
        painter.fill({back.middle, back.right, front.right, front.middle}, toScreen);
    }
}

}  // namespace game
