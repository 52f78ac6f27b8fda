#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace pack {

struct PixelRect {
    int x = 0, y = 0, width = 0, height = 0;
};

// Rows of pixels, each 0xAARRGGBB with the colours multiplied by the alpha.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(std::size_t(width) * height) {}

    std::uint32_t& at(int x, int y) { return pixels[std::size_t(y) * width + x]; }
    std::uint32_t at(int x, int y) const { return pixels[std::size_t(y) * width + x]; }

    PixelRect visibleRect() const;  // with one clear pixel around it where there is room; never empty
    std::vector<std::uint32_t> straightPixels() const;  // colours not multiplied by the alpha
    std::string png() const;
};

}  // namespace pack
