#pragma once

#include "runtime/core/Object.h"

namespace rt {

// Widens the phone-shaped window for the developers' tools, and restores it. Off screen it does nothing.
class WideWindow : public Object {
public:
    static WideWindow& current();

    void widen();    // unless it is already wider than high
    void restore();  // as it was before it was widened

private:
    struct Place {
        int x = 0, y = 0, width = 0, height = 0;
    };

    std::optional<Place> _before;
};

}  // namespace rt
