#pragma once
#include <cstdint>
#include <vector>

namespace rt {

// How much of each pixel a glyph, or a whole text, covers.
struct Coverage {
    int left = 0, top = 0;  // the first pixel, measured from the pen
    int width = 0, height = 0;
    std::vector<std::uint8_t> values;

    static Coverage clear(int left, int top, int width, int height) {
        return {left, top, width, height,
                std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height))};
    }
    void add(const Coverage& part);  // `part` keeps its place; what lies outside is dropped
    void smear(int radiusX, int radiusY);
};

}  // namespace rt
