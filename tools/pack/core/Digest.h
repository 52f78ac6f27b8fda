#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace pack {

// A fingerprint of everything that something is made from: `Digest(recipe).add(text).add(scale)`.
class Digest {
public:
    Digest() = default;
    explicit Digest(std::string_view first) { add(first); }

    Digest& add(std::string_view);
    Digest& add(double);
    Digest& add(const Digest& other) { return add(other.hex()); }

    std::string hex() const;

private:
    std::uint64_t _high = 0;
    std::uint64_t _low = 0;
};

}  // namespace pack
