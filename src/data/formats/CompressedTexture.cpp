#include "data/formats/CompressedTexture.h"

#include "data/Errors.h"

#include <algorithm>
#include <cstring>

namespace rt {
namespace {

using Bits = std::uint64_t;
using Color = std::array<int, 3>;

// ---- the file ----

constexpr std::string_view SIGNATURE = "\xabKTX 11\xbb\r\n\x1a\n";
constexpr std::uint32_t OUR_BYTE_ORDER = 0x04030201;
constexpr std::uint32_t ETC2_RGB = 0x9274, ETC2_RGBA = 0x9278;  // as OpenGL numbers them
constexpr std::uint32_t RGB = 0x1907, RGBA = 0x1908;

struct Header {
    std::uint32_t byteOrder = OUR_BYTE_ORDER, type = 0, typeSize = 1, format = 0;
    std::uint32_t internalFormat = ETC2_RGBA, baseFormat = RGBA;
    std::uint32_t width = 0, height = 0, depth = 0;
    std::uint32_t arrayElements = 0, faces = 1, mipLevels = 1, notesSize = 0;
};

template <class Plain> Plain take(std::string_view& bytes, const std::string& sourceName) {
    Plain value;
    if (bytes.size() < sizeof value) throw LoadError(sourceName + ": the texture ends early");
    std::memcpy(&value, bytes.data(), sizeof value);
    bytes.remove_prefix(sizeof value);
    return value;
}

template <class Plain> std::string_view bytesOf(const Plain& value) {
    return {reinterpret_cast<const char*>(&value), sizeof value};
}

// ---- a block ----

Bits readBits(std::string_view bytes) {
    Bits bits = 0;
    for (const char byte : bytes.substr(0, 8)) bits = bits << 8 | std::uint8_t(byte);
    return bits;
}

int field(Bits bits, int lowest, int count) {
    return int(bits >> lowest & ((Bits(1) << count) - 1));
}

std::uint32_t pack(const Color& color) {
    const auto channel = [&](int n) { return std::uint32_t(std::clamp(color[n], 0, 255)); };
    return 0xff000000 | channel(0) << 16 | channel(1) << 8 | channel(2);
}

Color brighter(Color color, int by) {
    for (int& channel : color) channel += by;
    return color;
}

// The number from 0 to 3 that a block stores for a pixel. It chooses one of four colours or steps of
// brightness.
int paintOf(Bits bits, int pixel) {
    return field(bits, 16 + pixel, 1) << 1 | field(bits, pixel, 1);
}

// A block of two halves, side by side or one above the other. Each half has a colour and four steps of
// brightness.
void fillHalves(Bits bits, const std::array<Color, 2>& colors, BlockPixels& pixels) {
    const bool above = field(bits, 32, 1);
    for (int n = 0; n < 16; ++n) {
        const int half = above ? n % 4 / 2 : n / 8;
        const int paint = paintOf(bits, n);
        const int step = BRIGHTNESS_STEPS[field(bits, half ? 34 : 37, 3)][paint & 1];
        pixels[n] = pack(brighter(colors[half], paint & 2 ? -step : step));
    }
}

constexpr int PAINT_DISTANCES[] = {3, 6, 11, 16, 23, 32, 41, 64};

void fillPaints(Bits bits, const std::array<Color, 4>& paints, BlockPixels& pixels) {
    for (int n = 0; n < 16; ++n) pixels[n] = pack(paints[paintOf(bits, n)]);
}

Color fourBits(int r, int g, int b) {
    return {widen(r, 4), widen(g, 4), widen(b, 4)};
}

// A block of four colours: one alone, and three that differ only in brightness.
void fillLineAndDot(Bits bits, BlockPixels& pixels) {
    const Color dot =
        fourBits(field(bits, 59, 2) << 2 | field(bits, 56, 2), field(bits, 52, 4), field(bits, 48, 4));
    const Color line = fourBits(field(bits, 44, 4), field(bits, 40, 4), field(bits, 36, 4));
    const int distance = PAINT_DISTANCES[field(bits, 34, 2) << 1 | field(bits, 32, 1)];
    fillPaints(bits, {dot, brighter(line, distance), line, brighter(line, -distance)}, pixels);
}

// A block of two pairs of colours. The two colours of a pair differ only in brightness.
void fillPairs(Bits bits, BlockPixels& pixels) {
    const Color first = fourBits(field(bits, 59, 4), field(bits, 56, 3) << 1 | field(bits, 52, 1),
                                 field(bits, 51, 1) << 3 | field(bits, 47, 3));
    const Color second = fourBits(field(bits, 43, 4), field(bits, 39, 4), field(bits, 35, 4));
    const int order = first >= second;  // the order encodes one more bit
    const int distance = PAINT_DISTANCES[field(bits, 34, 1) << 2 | field(bits, 32, 1) << 1 | order];
    fillPaints(bits,
               {brighter(first, distance), brighter(first, -distance), brighter(second, distance),
                brighter(second, -distance)},
               pixels);
}

// A block with a smooth gradient between the colours of three corners.
void fillSlope(Bits bits, BlockPixels& pixels) {
    const Color corner = {
        widen(field(bits, 57, 6), 6),
        widen(field(bits, 56, 1) << 6 | field(bits, 49, 6), 7),
        widen(field(bits, 48, 1) << 5 | field(bits, 43, 2) << 3 | field(bits, 39, 3), 6),
    };
    const Color right = {widen(field(bits, 34, 5) << 1 | field(bits, 32, 1), 6), widen(field(bits, 25, 7), 7),
                         widen(field(bits, 19, 6), 6)};
    const Color below = {widen(field(bits, 13, 6), 6), widen(field(bits, 6, 7), 7),
                         widen(field(bits, 0, 6), 6)};
    for (int n = 0; n < 16; ++n) {
        Color color;
        for (int c = 0; c < 3; ++c)
            color[c] =
                (n / 4 * (right[c] - corner[c]) + n % 4 * (below[c] - corner[c]) + 4 * corner[c] + 2) >> 2;
        pixels[n] = pack(color);
    }
}

void readColors(Bits bits, BlockPixels& pixels) {
    std::array<Color, 2> halves;
    const bool isDifference = field(bits, 33, 1);
    for (int c = 0; c < 3; ++c) {
        const int lowest = 56 - 8 * c;
        if (!isDifference) {
            halves[0][c] = widen(field(bits, lowest + 4, 4), 4);
            halves[1][c] = widen(field(bits, lowest, 4), 4);
            continue;
        }
        const int first = field(bits, lowest + 3, 5), difference = field(bits, lowest, 3);
        const int second = first + (difference < 4 ? difference : difference - 8);
        // A sum that no colour can have marks another kind of block.
        if (second < 0 || second > 31)
            return c == 0   ? fillLineAndDot(bits, pixels)
                   : c == 1 ? fillPairs(bits, pixels)
                            : fillSlope(bits, pixels);
        halves[0][c] = widen(first, 5);
        halves[1][c] = widen(second, 5);
    }
    fillHalves(bits, halves, pixels);
}

void readAlphas(Bits bits, BlockPixels& pixels) {
    const int middle = field(bits, 56, 8), factor = field(bits, 52, 4);
    const auto& steps = ALPHA_STEPS[field(bits, 48, 4)];
    for (int n = 0; n < 16; ++n) {
        const int alpha = middle + factor * steps[field(bits, 45 - 3 * n, 3)];
        pixels[n] = (pixels[n] & 0xffffff) | std::uint32_t(std::clamp(alpha, 0, 255)) << 24;
    }
}

}  // namespace

BlockPixels CompressedTexture::block(int x, int y) const {
    const std::size_t size = hasAlpha ? 16 : 8;
    const std::string_view bytes = blocks.substr((std::size_t(y) * blocksAcross() + x) * size, size);
    BlockPixels pixels;
    readColors(readBits(bytes.substr(size - 8)), pixels);
    if (hasAlpha) readAlphas(readBits(bytes), pixels);
    return pixels;
}

bool isCompressedTexture(std::string_view bytes) {
    return bytes.starts_with(SIGNATURE);
}

CompressedTexture readCompressedTexture(std::string_view bytes, const std::string& sourceName) {
    const auto fail = [&](const char* what) { throw LoadError(sourceName + ": " + what); };
    if (!isCompressedTexture(bytes)) fail("does not begin like a KTX file");
    bytes.remove_prefix(SIGNATURE.size());
    const auto header = take<Header>(bytes, sourceName);
    if (header.byteOrder != OUR_BYTE_ORDER) fail("the texture was written for another byte order");
    if (header.internalFormat != ETC2_RGB && header.internalFormat != ETC2_RGBA)
        fail("the texture is not ETC2 with 8 bits of alpha or none");
    constexpr std::uint32_t MOST = 1 << 14;
    if (header.width - 1 >= MOST || header.height - 1 >= MOST || header.depth > 1 || header.faces != 1)
        fail("the texture is not a single picture");
    if (header.notesSize > bytes.size()) fail("the texture ends early");
    bytes.remove_prefix(header.notesSize);
    take<std::uint32_t>(bytes, sourceName);  // the size of the first level, which is computed below

    CompressedTexture texture{int(header.width), int(header.height), header.internalFormat == ETC2_RGBA, {}};
    const std::size_t size =
        std::size_t(texture.blocksAcross()) * texture.blocksDown() * (texture.hasAlpha ? 16 : 8);
    if (bytes.size() < size) fail("the texture ends early");
    texture.blocks = bytes.substr(0, size);  // smaller levels may follow
    return texture;
}

std::string writeCompressedTexture(const CompressedTexture& texture) {
    Header header{.width = std::uint32_t(texture.width), .height = std::uint32_t(texture.height)};
    if (!texture.hasAlpha) {
        header.internalFormat = ETC2_RGB;
        header.baseFormat = RGB;
    }
    const auto size = std::uint32_t(texture.blocks.size());
    std::string bytes(SIGNATURE);
    return bytes.append(bytesOf(header)).append(bytesOf(size)).append(texture.blocks);
}

}  // namespace rt
