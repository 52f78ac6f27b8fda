#pragma once
#include "runtime/display/Geometry.h"

#include <array>

namespace rt {

// Recolours all that an object draws: `setColorMatrix(ColorMatrix::saturation(-1))` makes it grey.
struct ColorMatrix {
    // A row each for red, green and blue: the shares of r, g and b, then an offset from -1 to 1.
    std::array<float, 12> values{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0};

    static ColorMatrix saturation(float change);  // -1 grey, 0 unchanged, 1 doubled
    static ColorMatrix brightness(float change);  // -1 black, 1 white
    static ColorMatrix tint(Color, float amount);

    ColorMatrix operator*(const ColorMatrix& first) const;
    bool operator==(const ColorMatrix&) const = default;
};

}  // namespace rt
