#pragma once
#include "data/Log.h"
#include "data/Value.h"

#include <source_location>

// Notes for the backend's log, from anywhere: `Logging::logToKibana({"No such event type", type});`
namespace game::Logging {

inline constexpr rt::Logger logger = rt::getLogger("com.fernlight.framework.utils.Logging");

inline void trace(const auto&...) {}  // a developer's note, which goes nowhere

// One line at error level, after the caller's place. Values that end in "mVerbose" and a switch are logged,
// without those two, only if the switch is on.
void logToKibana(std::initializer_list<rt::Value>, std::source_location = std::source_location::current());

std::string linePrefix(const std::source_location&);  // "ZR3: Sounds.cpp:120"

}  // namespace game::Logging
