#include "features/level/popups/shared/StarsElement.h"

namespace game {

void StarsElement::bind(rt::Binder& b) {
    RevampElement::bind(b);
    b.need("stars1", _groups[0]);
    b.need("stars2", _groups[1]);
    b.need("stars3", _groups[2]);
}

void StarsElement::build() {
    RevampElement::build();
    rt::Container& chosen = *_groups[starsShownFor(_options.attempt) - 1];
    for (rt::Container* group : _groups) group->setVisible(group == &chosen);

    while (auto* star = chosen.childByName<rt::Container>("star")) {
        star->setName("star_");
        auto& frame = part(*star, "starContainerRed");
        frame.setVisible(_options.hard);
        if (_options.pulse) pulse(frame);
        if (_options.shakeRewards) shake(part(*star, "event2_star_icon"));
    }
}

}  // namespace game
