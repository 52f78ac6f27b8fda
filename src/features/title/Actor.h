#pragma once
#include "runtime/display/Container.h"

namespace game {

class SkelrigElement;

// One of the cast, passing the time in a scene: it idles, and cheers now and then or when it is tapped. One
// that has a stroll walks in from that far away, and later out there and back. In a layout, at the point
// between its feet: {"cls": "Actor", "rig": "orlo", "shadow": 190, "stroll": 160}
class Actor : public rt::Container {
public:
    struct Role {
        std::string rig;
        float shadowWidth = 0;
        float stroll = 0;
    };
    explicit Actor(Role role) : _role(std::move(role)) {}

    void cheer();
    rt::Name doing() const { return _doing; }  // the state that it plays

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
