#include "runtime/paint/Bitmap.h"

#include "data/Errors.h"

#include <png.h>

namespace rt {

void Bitmap::premultiply() {
    for (Pixel& pixel : pixels) {
        if (pixel.a == 255) continue;
        const auto dim = [&](std::uint8_t channel) { return std::uint8_t((channel * pixel.a + 127) / 255); };
        pixel = {dim(pixel.r), dim(pixel.g), dim(pixel.b), pixel.a};
    }
}

void Bitmap::unpremultiply() {
    for (Pixel& pixel : pixels) {
        if (pixel.a == 0 || pixel.a == 255) continue;
        const auto lift = [&](std::uint8_t channel) {
            return std::uint8_t(std::min((channel * 255 + pixel.a / 2) / pixel.a, 255));
        };
        pixel = {lift(pixel.r), lift(pixel.g), lift(pixel.b), pixel.a};
    }
}

std::string Bitmap::toPng() const {
    Bitmap straight = *this;
    straight.unpremultiply();
    png_image image{.version = PNG_IMAGE_VERSION,
                    .width = unsigned(width),
                    .height = unsigned(height),
                    .format = PNG_FORMAT_RGBA,
                    .flags = PNG_IMAGE_FLAG_FAST};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, straight.pixels.data(), 0, nullptr))
        broken("a picture cannot be written", image.message);
    bytes.resize(size);
    bytes.shrink_to_fit();  // it was sized for the worst case
    return bytes;
}

}  // namespace rt
