// Each block of 4 x 4 pixels is encoded in both forms that suit drawings: as two halves, each with four
// shades of one colour, and as a slope, which is a smooth gradient. The form that is closer to the original
// is kept. The colour of transparent pixels does not count.
#include "art/CompressedPicture.h"

#include "core/Parallel.h"
#include "data/Errors.h"
#include "data/formats/CompressedTexture.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>
#include <png.h>
#include <ranges>
#include <vector>

namespace pack {
namespace {

using Bits = std::uint64_t;
using Color = std::array<double, 3>;
using Levels = std::array<int, 3>;  // a colour with few bits

struct Choice {
    long error = LONG_MAX;
    Bits bits = 0;

    void offer(long itsError, Bits itsBits) {
        if (itsError < error) *this = {itsError, itsBits};
    }
};

int channelOf(std::uint32_t pixel, int channel) {
    return int(pixel >> (16 - 8 * channel) & 255);
}
int alphaOf(std::uint32_t pixel) {
    return int(pixel >> 24);
}
bool isClear(std::uint32_t pixel) {
    return alphaOf(pixel) == 0;
}
long square(long number) {
    return number * number;
}
int narrow(double value, int bits) {
    return int(std::lround(std::clamp(value, 0.0, 255.0) * ((1 << bits) - 1) / 255));
}

std::string bytesOf(Bits bits) {
    std::string bytes;
    for (int shift = 56; shift >= 0; shift -= 8) bytes += char(bits >> shift);
    return bytes;
}

class Block {
public:
    explicit Block(const rt::BlockPixels& pixels) : _pixels(pixels) {}

    std::string bytes() const { return bytesOf(alphas()) + bytesOf(colors()); }

private:
    // ---- colours ----
    Bits colors() const {
        Choice best;
        for (const bool above : {false, true}) tryHalves(above, best);
        if (best.error > 0) trySlope(best);
        return best.bits;
    }

    static int halfOf(int pixel, bool above) { return above ? pixel % 4 / 2 : pixel / 8; }

    Color mean(auto counts) const {
        Color sum{};
        int count = 0;
        for (int n = 0; n < 16; ++n) {
            if (isClear(_pixels[n]) || !counts(n)) continue;
            for (int c = 0; c < 3; ++c) sum[c] += channelOf(_pixels[n], c);
            ++count;
        }
        for (double& channel : sum) channel /= std::max(count, 1);
        return sum;
    }

    // Chooses the pair of BRIGHTNESS_STEPS that suits this half of the block best. The pair gives the half's
    // colour four shades, and each pixel gets the nearest one.
    Choice shade(const Levels& levels, int bits, bool above, int half) const {
        Choice best;
        for (int table = 0; table < 8; ++table) {
            long error = 0;
            Bits shades = Bits(table) << (half ? 34 : 37);
            for (int n = 0; n < 16 && error < best.error; ++n) {
                if (halfOf(n, above) != half || isClear(_pixels[n])) continue;
                Choice nearest;
                for (const int shade : {0, 1, 2, 3}) {
                    const int step = rt::BRIGHTNESS_STEPS[table][shade & 1] * (shade & 2 ? -1 : 1);
                    long distance = 0;
                    for (int c = 0; c < 3; ++c)
                        distance += square(std::clamp(rt::widen(levels[c], bits) + step, 0, 255) -
                                           channelOf(_pixels[n], c));
                    nearest.offer(distance, Bits(shade >> 1) << (16 + n) | Bits(shade & 1) << n);
                }
                error += nearest.error;
                shades |= nearest.bits;
            }
            best.offer(error, shades);
        }
        return best;
    }

    void tryHalves(bool above, Choice& best) const {
        std::array<Color, 2> means;
        for (const int half : {0, 1}) means[half] = mean([&](int n) { return halfOf(n, above) == half; });
        for (const int bits : {5, 4}) {
            std::array<Levels, 2> levels;
            for (const int half : {0, 1})
                for (int c = 0; c < 3; ++c) levels[half][c] = narrow(means[half][c], bits);
            Bits colors = Bits(above) << 32 | Bits(bits == 5) << 33;
            bool fits = true;
            for (int c = 0; c < 3; ++c) {
                const int difference = levels[1][c] - levels[0][c], lowest = 56 - 8 * c;
                fits = fits && (bits == 4 || (difference >= -4 && difference <= 3));
                colors |= bits == 4 ? Bits(levels[0][c]) << (lowest + 4) | Bits(levels[1][c]) << lowest
                                    : Bits(levels[0][c]) << (lowest + 3) | Bits(difference & 7) << lowest;
            }
            if (!fits) continue;
            const Choice first = shade(levels[0], bits, above, 0), second = shade(levels[1], bits, above, 1);
            best.offer(first.error + second.error, colors | first.bits | second.bits);
        }
    }

    // The even gradient that comes closest to all pixels.
    void trySlope(Choice& best) const {
        const Color middle = mean([](int) { return true; });
        // The gradient at the first pixels of this block and of its neighbours to the right and below.
        std::array<Levels, 3> corners;
        for (int c = 0; c < 3; ++c) {
            double across = 0, down = 0;
            for (int n = 0; n < 16; ++n) {
                const double color = isClear(_pixels[n]) ? middle[c] : channelOf(_pixels[n], c);
                across += (n / 4 - 1.5) * color / 20;
                down += (n % 4 - 1.5) * color / 20;
            }
            const double first = middle[c] - 1.5 * (across + down);
            const int bits = c == 1 ? 7 : 6;
            corners[0][c] = narrow(first, bits);
            corners[1][c] = narrow(first + 4 * across, bits);
            corners[2][c] = narrow(first + 4 * down, bits);
        }
        const Bits slope = slopeBits(corners[0], corners[1], corners[2]);
        best.offer(errorOf(slope), slope);
    }

    // A decoder first tries to read two halves, with colours that are sums. If the sums for red and green are
    // valid colours but the sum for blue is not, the block is a slope.
    static Bits slopeBits(const Levels& corner, const Levels& right, const Levels& below) {
        const auto put = [](int value, int from, int count, int lowest) {
            return Bits(value >> from & ((1 << count) - 1)) << lowest;
        };
        const Bits bits = put(corner[0], 0, 6, 57) | put(corner[1], 6, 1, 56) | put(corner[1], 0, 6, 49) |
                          put(corner[2], 5, 1, 48) | put(corner[2], 3, 2, 43) | put(corner[2], 0, 3, 39) |
                          put(right[0], 1, 5, 34) | Bits(1) << 33 | put(right[0], 0, 1, 32) |
                          put(right[1], 0, 7, 25) | put(right[2], 0, 6, 19) | put(below[0], 0, 6, 13) |
                          put(below[1], 0, 7, 6) | put(below[2], 0, 6, 0);
        const Bits redAndGreen = (bits >> 58 & 1) << 63 | (bits >> 50 & 1) << 55;
        const Bits blue = (bits >> 43 & 3) + (bits >> 40 & 3) >= 4 ? Bits(7) << 45 : Bits(1) << 42;
        return bits | redAndGreen | blue;
    }

    long errorOf(Bits colors) const {
        const std::string bytes = bytesOf(colors);
        const rt::BlockPixels shown = rt::CompressedTexture{4, 4, false, bytes}.block(0, 0);
        long error = 0;
        for (int n = 0; n < 16; ++n)
            for (int c = 0; c < 3 && !isClear(_pixels[n]); ++c)
                error += square(channelOf(shown[n], c) - channelOf(_pixels[n], c));
        return error;
    }

    // ---- alphas ----
    Bits alphas() const {
        const auto [least, most] = std::ranges::minmax(_pixels | std::views::transform(alphaOf));
        Choice best;
        for (int table = 0; table < 16 && best.error > 0; ++table) {
            const auto& steps = rt::ALPHA_STEPS[table];
            const int lowest = steps[3], highest = steps[7];
            const int usual = (most - least + (highest - lowest) / 2) / (highest - lowest);
            for (int factor = std::max(usual, 1); factor <= std::min(usual + 1, 15); ++factor)
                for (const int middle : {least - lowest * factor, most - highest * factor})
                    tryAlphas(std::clamp(middle, 0, 255), factor, table, best);
        }
        return best.bits;
    }

    void tryAlphas(int middle, int factor, int table, Choice& best) const {
        long error = 0;
        Bits bits = Bits(middle) << 56 | Bits(factor) << 52 | Bits(table) << 48;
        for (int n = 0; n < 16 && error < best.error; ++n) {
            Choice nearest;
            for (int step = 0; step < 8; ++step) {
                const int alpha = std::clamp(middle + factor * rt::ALPHA_STEPS[table][step], 0, 255);
                nearest.offer(square(alpha - alphaOf(_pixels[n])), Bits(step) << (45 - 3 * n));
            }
            error += nearest.error;
            bits |= nearest.bits;
        }
        best.offer(error, bits);
    }

    const rt::BlockPixels& _pixels;
};

}  // namespace

void compressPicture(const fs::path& path) {
    const std::string png = readFile(path).value_or("");
    png_image picture{.version = PNG_IMAGE_VERSION};
    const auto fail = [&] { throw rt::LoadError(path.string() + ": " + picture.message); };
    if (!png_image_begin_read_from_memory(&picture, png.data(), png.size())) fail();
    picture.format = PNG_FORMAT_BGRA;
    const int width = int(picture.width), height = int(picture.height);
    std::vector<std::uint32_t> pixels(std::size_t(width) * height);
    if (!png_image_finish_read(&picture, nullptr, pixels.data(), 0, nullptr)) fail();

    rt::CompressedTexture texture{width, height, true, {}};
    std::vector<std::string> rows(texture.blocksDown());
    inParallel(rows.size(), [&](std::size_t y) {
        for (int x = 0; x < texture.blocksAcross(); ++x) {
            rt::BlockPixels block;
            for (int n = 0; n < 16; ++n)
                block[n] = pixels[std::size_t(std::min(4 * int(y) + n % 4, height - 1)) * width +
                                  std::min(4 * x + n / 4, width - 1)];
            rows[y] += Block(block).bytes();
        }
    });
    std::string blocks;
    for (const std::string& row : rows) blocks += row;
    texture.blocks = blocks;
    replaceFile(fs::path(path).replace_extension("atf"), rt::writeCompressedTexture(texture));
}

}  // namespace pack
