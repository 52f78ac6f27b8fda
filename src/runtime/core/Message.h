#pragma once
#include "data/Name.h"

namespace rt {

class EventDispatcher;

// The name of an event with the type of its payload:
//
//     constexpr Message<StartGameDef> START_GAME{"startGame"};
template <class T = void> struct Message { Name name; };

// One delivery. A listener may ask for it as its last parameter.
struct Event {
    Name name;
    const void* payload = nullptr;
    const void* payloadType = nullptr;
    EventDispatcher* target = nullptr;  // where it was sent; bubbling does not change it
    bool stopped = false;

    void stop() { stopped = true; }  // no further listener hears it; this is how a key is consumed

    template <class T> static constexpr char TYPE = 0;  // its address identifies the type T
    template <class T> const T* payloadAs() const {
        return payloadType == &TYPE<T> ? static_cast<const T*>(payload) : nullptr;
    }
};

// What a button sends when it is clicked. It bubbles.
inline constexpr Message<> TRIGGERED{"triggered"};
inline constexpr Message<> COMPLETE{"complete"};
inline constexpr Message<> CHANGE{"change"};

}  // namespace rt
