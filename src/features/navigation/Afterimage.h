#pragma once
#include "runtime/display/Image.h"

namespace game {

// A still of a screen that is about to go, with the popup that sent it away. It covers the wait for the next
// one, then dissolves into it.
class Afterimage : public rt::Image {
public:
    static void leave();

    using Image::Image;

private:
    void build() override;
    void dissolve();

    rt::Handle _waiting;
};

}  // namespace game
