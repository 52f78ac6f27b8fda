#include "features/hub/badges/BadgesContainer.h"

#include "features/pages/MainMapConfigVO.h"

namespace game {

void BadgesContainer::addBadge(rt::Ref<IBadge> badge) {
    _badges.push_back(badge);
    badge->init();
    addChild(badge->layout());
    on(*badge, IBadge::LEFT, [this] { layOut(Arrangement::Sliding); });
    layOut();
}

void BadgesContainer::removeAllBadges() {
    for (const rt::Ref<IBadge>& badge : std::exchange(_badges, {})) badge->dispose();
}

void BadgesContainer::resize(float width, float height) {
    _size = {width, height};
    layOut();
}

// A badge gets its place before it slides in. After it has left, the badges below it move up.
void BadgesContainer::layOut(Arrangement arrangement) {
    constexpr double SLIDE = 0.3;
    const auto most = float(std::max(1, MainMapConfigVO::get()->maxBadgesPerContainer));
    const float tallest = (_size.height - VERTICAL_BADGE_GAP * (most - 1)) / most;
    float y = 0;
    for (const rt::Ref<IBadge>& badge : _badges) {
        const rt::Rect frame = badge->sprite()->bounds();
        if (frame.width <= 0 || frame.height <= 0 || badge->hasLeft()) continue;
        const float scale = std::min(_size.width / frame.width, tallest / frame.height);
        const rt::Point place{(_size.width - frame.width * scale) / 2, y};
        rt::stopTweens(badge->layout());
        if (arrangement == Arrangement::Sliding) {
            tween(badge->layout(), SLIDE).position(place);
        } else {
            badge->setScale(scale);
            badge->layout().setPosition(place);
        }
        y += frame.height * scale + VERTICAL_BADGE_GAP;
    }
}

}  // namespace game
