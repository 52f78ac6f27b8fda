#pragma once
#include "runtime/display/FrameClip.h"

namespace game {

// A crackling line beside a heading or an offer. The one at the right runs backwards, so that the two look
// different.
class Lightning : public rt::FrameClip {
public:
    enum class Side { Left, Right };
    static constexpr std::string_view BLUE = "batteryPackLightning_blue";
    static constexpr std::string_view RED = "batteryPackLightning_red";

    Lightning(std::string_view color, Side);

private:
    void build() override;
};

}  // namespace game
