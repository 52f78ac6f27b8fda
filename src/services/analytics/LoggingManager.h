// STAND-IN
#pragma once
#include "runtime/core/Object.h"

namespace game {

// Nothing is logged to a server.
class LoggingManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoggingManager";

    void logInKibana(std::string_view /*feature*/) {}
    void log(std::string_view /*feature*/, std::string_view /*message*/) {}
};

}  // namespace game
