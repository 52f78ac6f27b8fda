#pragma once
#include <array>
#include <cstdint>
#include <functional>

namespace fuzz {

// Remembers which ways the inputs have taken through the readers. A way leads from one branch to the next.
// Coverage grows if an input takes a new way, or is the first to take a way 2 to 3 times, 4 to 7 times ...
// Only code that `tools/build fuzz` traces is seen.
class Coverage {
public:
    static constexpr std::size_t SLOTS = 1 << 16;

    bool growsBy(const std::function<void()>& work);
    long ways() const;

private:
    std::array<std::uint8_t, SLOTS> _seen{};  // for each way: bit 0 if taken once, bit 1 if 2 to 3 times ...
};

}  // namespace fuzz
