#pragma once
#include <cstdint>
#include <functional>
#include <string_view>

namespace rt {

// A name known at compile time or read from a document. Comparing two names only compares their hashes.
class Name {
public:
    constexpr Name() = default;
    consteval Name(const char* literal) : _hash(hashOf(literal)), _text(literal) {}
    static Name of(std::string_view text);  // keeps a copy of each new text; thread-safe

    constexpr std::uint64_t hash() const { return _hash; }
    constexpr const char* text() const { return _text; }
    constexpr bool empty() const { return *_text == 0; }
    constexpr operator std::string_view() const { return _text; }
    constexpr friend bool operator==(Name a, Name b) { return a._hash == b._hash; }

    static constexpr std::uint64_t hashOf(std::string_view text) {
        std::uint64_t hash = 14695981039346656037ull;
        for (char c : text) hash = (hash ^ std::uint8_t(c)) * 1099511628211ull;
        return hash;
    }

private:
    constexpr Name(std::uint64_t hash, const char* text) : _hash(hash), _text(text) {}

    std::uint64_t _hash = hashOf("");
    const char* _text = "";
};

}  // namespace rt

template <> struct std::hash<rt::Name> {
    std::size_t operator()(rt::Name name) const { return name.hash(); }
};
