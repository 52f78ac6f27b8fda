#include "ui/lists/ScrollContainerList.h"

namespace game {
namespace {

constexpr float BAR = 10;

}  // namespace

void ScrollContainerList::build() {
    ScrollContainer::build();
    setOptions({.horizontal = false, .scrollBar = false});
    _ground = &addChildAt(rt::make<rt::Quad>(BAR, BAR, 0x000000), 0);
    _ground->setAlpha(0.5f);
    _track = &add<rt::Quad>(BAR, BAR, 0xffffff);
    _thumb = &add<rt::Quad>(BAR, BAR, 0x666666);
    on(*this, rt::SCROLL, [this] { placeThumb(); });
}

void ScrollContainerList::arrange(rt::Size box) {
    ScrollContainer::arrange(box);
    _range = maxScrollPosition().y;
    stretch(*_ground, rt::Rect::of(box));
    stretch(*_track, {box.width - BAR, 0, BAR, box.height});
    _track->setVisible(_range > 0);
    _thumb->setVisible(_range > 0);
    placeThumb();
}

void ScrollContainerList::placeThumb() {
    if (_range <= 0) return;
    const float height = _track->height(), length = std::max(BAR, height * height / (height + _range));
    const float share = std::clamp(scrollPosition().y / _range, 0.f, 1.f);
    stretch(*_thumb, {_track->x(), (height - length) * share, BAR, length});
}

}  // namespace game
