#include "runtime/text/Coverage.h"

namespace rt {

void Coverage::add(const Coverage& part) {
    for (int y = 0; y < part.height; ++y) {
        for (int x = 0; x < part.width; ++x) {
            const int column = x + part.left - left, row = y + part.top - top;
            if (column < 0 || column >= width || row < 0 || row >= height) continue;
            std::uint8_t& value = values[row * width + column];
            value = std::uint8_t(std::min(value + part.values[y * part.width + x], 255));
        }
    }
}

// Replaces each value by the average of all values of its line that are at most `radius` places away. There
// are `lines` lines of `length` values.
static void smearLines(std::vector<std::uint8_t>& values, int radius, int lines, int lineStep, int length,
                       int step) {
    if (radius <= 0) return;
    std::vector<int> sums(std::size_t(length) + 1);
    for (int line = 0; line < lines; ++line) {
        std::uint8_t* first = &values[line * lineStep];
        for (int i = 0; i < length; ++i) sums[i + 1] = sums[i] + first[i * step];
        for (int i = 0; i < length; ++i)
            first[i * step] = std::uint8_t(
                (sums[std::min(i + radius + 1, length)] - sums[std::max(i - radius, 0)]) / (2 * radius + 1));
    }
}

void Coverage::smear(int radiusX, int radiusY) {
    smearLines(values, radiusX, height, width, width, 1);
    smearLines(values, radiusY, width, 1, height, width);
}

}  // namespace rt
