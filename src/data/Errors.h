// The two ways in which things go wrong: bad input from outside, and a mistake of our own.
#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace rt {

// A file, document or response cannot be used. The message names the thing and the place. The feature that
// needed the data catches it.
struct LoadError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct BrokenPromise : std::logic_error {
    using std::logic_error::logic_error;
};

enum class BrokenPromisePolicy { Throw, Abort };
void onBrokenPromise(BrokenPromisePolicy);

// Aborts a test. In the game it throws an error, which is logged and ends only the current callback.
[[noreturn]] void broken(std::string_view what, std::string_view detail = {});

inline void require(bool promise, const char* what) {
    if (!promise) [[unlikely]]
        broken(what);
}

}  // namespace rt
