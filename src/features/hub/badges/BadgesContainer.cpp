#include "features/hub/badges/BadgesContainer.h"

#include "features/pages/MainMapConfigVO.h"

namespace game {

void BadgesContainer::addBadge(rt::Ref<IBadge> badge) {
    _badges.push_back(badge);
    badge->init();
    addChild(badge->layout());
    layOut();
}

void BadgesContainer::removeAllBadges() {
    for (const rt::Ref<IBadge>& badge : std::exchange(_badges, {})) badge->dispose();
}

void BadgesContainer::resize(float width, float height) {
    _size = {width, height};
    layOut();
}

// A badge keeps its place while it is hidden, before it has come and after it has left.
void BadgesContainer::layOut() {
    const auto most = float(std::max(1, MainMapConfigVO::get()->maxBadgesPerContainer));
    const float tallest = (_size.height - VERTICAL_BADGE_GAP * (most - 1)) / most;
    float y = 0;
    for (const rt::Ref<IBadge>& badge : _badges) {
        const rt::Rect frame = badge->sprite()->bounds();
        if (frame.width <= 0 || frame.height <= 0) continue;
        const float scale = std::min(_size.width / frame.width, tallest / frame.height);
        badge->setScale(scale);
        badge->setPosition((_size.width - frame.width * scale) / 2, y);
        y += frame.height * scale + VERTICAL_BADGE_GAP;
    }
}

}  // namespace game
