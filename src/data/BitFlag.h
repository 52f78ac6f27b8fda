#pragma once
#include <concepts>
#include <cstdint>
#include <span>
#include <string>

namespace rt {

// A set of up to 32 flags. If it has a flag class, it ignores all bits that the class does not name.
class BitFlag {
public:
    using Flags = std::uint32_t;
    using FlagClass = std::span<const Flags>;  // one bit each, or MAX_UINT for all; must outlive the BitFlag
    static constexpr Flags MAX_UINT = 0xffffffff;

    explicit BitFlag(FlagClass flagClass = {}) : _flagClass(flagClass) {}

    FlagClass flagClass() const { return _flagClass; }
    void setFlagClass(FlagClass flagClass) { *this = BitFlag(flagClass); }  // clears all flags
    void destroy() { setFlagClass({}); }

    void addFlag(Flags flags) { _flags |= clean(flags); }
    void removeFlag(Flags flags) { _flags &= ~clean(flags); }
    void toggleFlag(Flags flags) { _flags ^= clean(flags); }
    bool hasFlag(Flags flags) const { return (clean(flags) & ~_flags) == 0; }
    bool hasAnyFlag(Flags flags) const { return (clean(flags) & _flags) != 0; }

    void addFlags(std::convertible_to<Flags> auto... flags) { (addFlag(flags), ...); }
    void removeFlags(std::convertible_to<Flags> auto... flags) { (removeFlag(flags), ...); }
    void toggleFlags(std::convertible_to<Flags> auto... flags) { (toggleFlag(flags), ...); }
    bool hasFlags(std::convertible_to<Flags> auto... flags) const { return hasFlag((0u | ... | flags)); }
    bool hasAnyFlags(std::convertible_to<Flags> auto... flags) const {
        return hasAnyFlag((0u | ... | flags));
    }

    std::string toString() const;

private:
    Flags clean(Flags) const;

    FlagClass _flagClass;
    Flags _flags = 0;
};

}  // namespace rt
