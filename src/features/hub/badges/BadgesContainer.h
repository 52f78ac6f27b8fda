#pragma once
#include "features/hub/badges/IBadge.h"

namespace game {

// A column of badges, filled from the top. It scales them so that the configured number fits; its owner must
// not add more.
class BadgesContainer : public rt::Container {
public:
    static constexpr float VERTICAL_BADGE_GAP = 10;

    BadgesContainer(float width, float height) : _size{width, height} {}

    void addBadge(rt::Ref<IBadge>);
    void removeAllBadges();
    void resize(float width, float height);

    rt::Rect boundsUnder(const rt::Matrix& fromOwnSpace) const override {
        return fromOwnSpace.apply(rt::Rect::of(_size));
    }

private:
    enum class Arrangement { AtOnce, Sliding };
    void layOut(Arrangement = Arrangement::AtOnce);

    rt::Size _size;
    std::vector<rt::Ref<IBadge>> _badges;
};

}  // namespace game
