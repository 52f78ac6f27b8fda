// Pictures in the form that graphics chips read: ETC2 with EAC alpha, which every OpenGL ES 3 supports, in a
// KTX file. A block holds 4 x 4 pixels, column by column, in 16 bytes (8 without alpha).
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace rt {

// 0xAARRGGBB, not multiplied by the alpha.
using BlockPixels = std::array<std::uint32_t, 16>;

struct CompressedTexture {
    int width = 0, height = 0;
    bool hasAlpha = true;
    std::string_view blocks;  // row by row

    int blocksAcross() const { return (width + 3) / 4; }
    int blocksDown() const { return (height + 3) / 4; }
    BlockPixels block(int x, int y) const;
};

bool isCompressedTexture(std::string_view bytes);
// Keeps a view of the bytes. Throws a LoadError that names the source.
CompressedTexture readCompressedTexture(std::string_view bytes, const std::string& sourceName);
std::string writeCompressedTexture(const CompressedTexture&);

// ---- how a block is encoded, for code that writes one ----
// Widens a value to eight bits. Its highest bits also fill the new low ones, so the brightest becomes 255.
constexpr int widen(int value, int bits) {
    return value << (8 - bits) | value >> (2 * bits - 8);
}

// A block may consist of two halves, each with one colour. A half chooses one of these pairs, and each of its
// pixels is brighter or darker than the half's colour by one of the pair's two numbers.
inline constexpr int BRIGHTNESS_STEPS[8][2] = {{2, 8},   {5, 17},  {9, 29},   {13, 42},
                                               {18, 60}, {24, 80}, {33, 106}, {47, 183}};
inline constexpr int ALPHA_STEPS[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};

}  // namespace rt
