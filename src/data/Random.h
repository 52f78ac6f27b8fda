#pragma once
#include <cstdint>
#include <iterator>
#include <utility>

namespace rt {

// A small, fast random number generator (wyrand). The same seed gives the same numbers on every machine.
class Random {
public:
    constexpr explicit Random(std::uint64_t seed = 0) : _state(seed) {}

    constexpr std::uint64_t next() {
        _state += 0xa0761d6478bd642full;
        const auto product = static_cast<unsigned __int128>(_state) * (_state ^ 0xe7037ed1a0b428dbull);
        return std::uint64_t(product >> 64) ^ std::uint64_t(product);
    }
    constexpr double uniform() { return double(next() >> 11) * 0x1p-53; }  // 0 <= n < 1
    constexpr double between(double low, double high) { return low + (high - low) * uniform(); }
    constexpr int below(int bound) { return int((next() >> 32) * std::uint64_t(bound) >> 32); }
    constexpr bool chance(double probability) { return uniform() < probability; }

    // `items` must not be empty.
    template <class Range> constexpr auto& pick(Range&& items) { return items[below(int(std::size(items)))]; }
    template <class Range> constexpr void shuffle(Range&& items) {
        for (int i = int(std::size(items)) - 1; i > 0; --i) std::swap(items[i], items[below(i + 1)]);
    }

private:
    std::uint64_t _state;
};

}  // namespace rt
