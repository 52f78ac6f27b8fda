#pragma once
#include "data/Log.h"
#include "data/Value.h"

#include <source_location>

// Lines for the backend's log, from anywhere: `Logging::logToKibana({"No such event type", type});`
namespace game::Logging {

inline constexpr rt::Logger logger = rt::getLogger("com.fernlight.framework.utils.Logging");

inline void trace(const auto&...) {}  // a developer's note, which is discarded

// Logs one line as an error, with the file and line of the caller. If the values end in "mVerbose" and a
// switch, these two are left out, and the line is logged only if the switch is on.
void logToKibana(std::initializer_list<rt::Value>, std::source_location = std::source_location::current());

std::string linePrefix(const std::source_location&);  // "ZR3: Sounds.cpp:120"

}  // namespace game::Logging
