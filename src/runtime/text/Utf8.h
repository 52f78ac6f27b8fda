#pragma once
#include <string_view>

namespace rt {

struct Letter {
    char32_t code;
    std::size_t bytes;
};

// The letter that begins at `byte`. Each byte that is not valid UTF-8 gives a replacement character.
constexpr Letter letterAt(std::string_view text, std::size_t byte) {
    constexpr Letter INVALID{0xfffd, 1};
    const auto first = static_cast<unsigned char>(text[byte]);
    if (first < 0x80) return {first, 1};
    const std::size_t bytes = first >= 0xf8   ? 0
                              : first >= 0xf0 ? 4
                              : first >= 0xe0 ? 3
                              : first >= 0xc2 ? 2
                                              : 0;
    if (bytes == 0 || byte + bytes > text.size()) return INVALID;

    char32_t code = first & (0x7f >> bytes);
    for (std::size_t i = 1; i < bytes; ++i) {
        const auto next = static_cast<unsigned char>(text[byte + i]);
        if ((next & 0xc0) != 0x80) return INVALID;
        code = code << 6 | (next & 0x3f);
    }
    return code > 0x10ffff ? INVALID : Letter{code, bytes};
}

}  // namespace rt
