#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace rt {

// Colours are premultiplied by alpha.
struct Pixel {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;

    bool operator==(const Pixel&) const = default;
};

// A picture in memory, top row first.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Bitmap() = default;
    Bitmap(int width, int height, Pixel fill = {})
        : width(width), height(height), pixels(std::size_t(width) * std::size_t(height), fill) {}

    Pixel& at(int x, int y) { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }
    Pixel at(int x, int y) const { return pixels[std::size_t(y) * std::size_t(width) + std::size_t(x)]; }

    void premultiply();    // for pixels fresh from a decoder
    void unpremultiply();  // for pixels that leave the game
    std::string toPng() const;
};

}  // namespace rt
