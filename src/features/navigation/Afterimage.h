#pragma once
#include "runtime/display/Image.h"

namespace game {

// A picture of the screen that is being left, with its popups. It covers the screen while the next one loads,
// then fades out.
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
