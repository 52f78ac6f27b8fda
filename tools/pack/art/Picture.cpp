#include "art/Picture.h"

#include "data/Errors.h"

#include <algorithm>
#include <png.h>

namespace pack {
namespace {

std::uint32_t withStraightAlpha(std::uint32_t pixel) {
    const std::uint32_t alpha = pixel >> 24;
    if (alpha == 0 || alpha == 255) return pixel;
    const auto channel = [&](int shift) {
        return std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
    };
    return alpha << 24 | channel(16) | channel(8) | channel(0);
}

}  // namespace

PixelRect Picture::visibleRect() const {
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (at(x, y) == 0) continue;
            left = std::min(left, x - 1);
            top = std::min(top, y - 1);
            right = std::max(right, x + 2);
            bottom = y + 2;
        }
    }
    if (bottom == 0) return {0, 0, 1, 1};
    left = std::max(left, 0);
    top = std::max(top, 0);
    return {left, top, std::min(right, width) - left, std::min(bottom, height) - top};
}

std::vector<std::uint32_t> Picture::straightPixels() const {
    std::vector<std::uint32_t> straight(pixels.size());
    std::ranges::transform(pixels, straight.begin(), withStraightAlpha);
    return straight;
}

std::string Picture::png() const {
    const std::vector<std::uint32_t> straight = straightPixels();

    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = unsigned(width),
                    .height = unsigned(height),
                    .format = PNG_FORMAT_BGRA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, 0);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, straight.data(), 0, nullptr))
        throw rt::LoadError(std::string("a texture page cannot be written: ") + image.message);
    bytes.resize(size);
    return bytes;
}

}  // namespace pack
