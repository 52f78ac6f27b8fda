#include "data/Secret.h"

#include <array>
#include <cstdint>
#include <system_error>
#include <unistd.h>

namespace rt {

std::string drawSecret() {
    std::array<std::uint8_t, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0)
        throw std::system_error(errno, std::generic_category(), "the system gives no chance");
    std::string digits;
    for (const std::uint8_t byte : bytes)
        for (const int half : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[half];
    return digits;
}

}  // namespace rt
