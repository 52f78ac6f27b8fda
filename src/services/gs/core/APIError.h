#pragma once
#include "data/Errors.h"
#include "services/gs/core/Format.h"

#include <optional>

namespace game {

// The exception of the game-services client, which is also passed to its failure callbacks.
struct APIError : rt::LoadError {
    static constexpr int ERROR_ID = 2000;

    explicit APIError(const std::string& message) : LoadError(message) {}
    template <class First, class... More>
    APIError(std::string_view format, const First& first, const More&... more)
        : LoadError(gs::sprintf(format, first, more...)) {}

    std::string_view name = "APIError";  // or the name of a service's own error, such as "NotPendingError"
    std::optional<int> code;
};

}  // namespace game
