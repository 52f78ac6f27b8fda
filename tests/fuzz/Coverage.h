#pragma once
#include <array>
#include <cstdint>
#include <functional>

namespace fuzz {

// Which ways through the readers have been taken. A way leads from one branch to the next. It counts as new
// again when an input first takes it 2 to 3 times, 4 to 7 times, and so on. Only code that `tools/build fuzz`
// traces is seen.
class Coverage {
public:
    static constexpr std::size_t SLOTS = 1 << 16;

    bool growsBy(const std::function<void()>& work);
    long ways() const;

private:
    std::array<std::uint8_t, SLOTS> _seen{};  // for each way: bit 0 if taken once, bit 1 if 2 to 3 times ...
};

}  // namespace fuzz
