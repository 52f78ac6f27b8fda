// MD5 as in RFC 1321.
#include "data/formats/Md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <cstring>

namespace rt {
namespace {

static_assert(std::endian::native == std::endian::little);

constexpr std::size_t BLOCK = 64;
constexpr int ROTATIONS[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

using State = std::array<std::uint32_t, 4>;

std::array<std::uint32_t, 64> sineTable() {
    std::array<std::uint32_t, 64> table;
    for (int i = 0; i < 64; ++i) table[i] = std::uint32_t(std::abs(std::sin(i + 1.0)) * 0x1p32);
    return table;
}

void digestBlock(State& state, const char* block) {
    static const auto SINES = sineTable();
    std::uint32_t words[16];
    std::memcpy(words, block, BLOCK);
    auto [a, b, c, d] = state;
    for (int i = 0; i < 64; ++i) {
        std::uint32_t mixed = a + SINES[i];
        switch (i / 16) {
        case 0: mixed += ((b & c) | (~b & d)) + words[i]; break;
        case 1: mixed += ((d & b) | (~d & c)) + words[(5 * i + 1) % 16]; break;
        case 2: mixed += (b ^ c ^ d) + words[(3 * i + 5) % 16]; break;
        default: mixed += (c ^ (b | ~d)) + words[7 * i % 16]; break;
        }
        a = d;
        d = c;
        c = b;
        b += std::rotl(mixed, ROTATIONS[i / 16][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

}  // namespace

std::string md5(std::string_view bytes) {
    State state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    const std::uint64_t bitCount = std::uint64_t(bytes.size()) * 8;
    for (; bytes.size() >= BLOCK; bytes.remove_prefix(BLOCK)) digestBlock(state, bytes.data());

    std::string tail = std::string(bytes) + '\x80';
    while ((tail.size() + sizeof bitCount) % BLOCK != 0) tail += '\0';
    tail.append(reinterpret_cast<const char*>(&bitCount), sizeof bitCount);
    for (std::size_t start = 0; start < tail.size(); start += BLOCK) digestBlock(state, tail.data() + start);

    constexpr std::string_view HEX = "0123456789abcdef";
    std::string digits;
    for (const std::uint8_t byte : std::bit_cast<std::array<std::uint8_t, 16>>(state))
        digits.append({HEX[byte >> 4], HEX[byte & 15]});
    return digits;
}

}  // namespace rt
