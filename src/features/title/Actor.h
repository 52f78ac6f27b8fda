#pragma once
#include "runtime/display/Container.h"

namespace game {

class SkelrigElement;

// One of the cast in a scene: it idles, and cheers now and then or when it is tapped. With a "stroll" of 160,
// it walks in from 160 units to the right, and sometimes walks there and back. In a layout: {"cls": "Actor",
// "rig": "orlo", "shadow": 190, "stroll": 160}. Its position is the point between its feet.
class Actor : public rt::Container {
public:
    struct Role {
        std::string rig;
        float shadowWidth = 0;
        float stroll = 0;
    };
    explicit Actor(Role role) : _role(std::move(role)) {}

    void cheer();
    rt::Name doing() const { return _doing; }  // the name of its current animation

private:
    void build() override;
    void play(rt::Name state);
    void idle();
    void walkTo(float x);

    Role _role;
    rt::Container* _body = nullptr;
    SkelrigElement* _figure = nullptr;
    rt::Name _doing;
    rt::Scope _act{*this};
};

}  // namespace game
