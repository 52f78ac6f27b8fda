#pragma once
#include <array>
#include <cstdint>
#include <functional>

namespace fuzz {

// Which ways through the readers have been taken. A way leads from one branch to the next, and counts anew
// when it is taken about twice as often as ever before. Only code that `tools/build fuzz` traces is seen.
class Coverage {
public:
    static constexpr std::size_t SLOTS = 1 << 16;

    bool growsBy(const std::function<void()>& work);
    long ways() const;

private:
    std::array<std::uint8_t, SLOTS> _seen{};  // a bit for each magnitude of a way's count
};

}  // namespace fuzz
