#include "services/analytics/Logging.h"

namespace game {

std::string Logging::linePrefix(const std::source_location& place) {
    const std::string path = place.file_name();
    return "ZR3: " + path.substr(path.rfind('/') + 1) + ":" + std::to_string(place.line());
}

void Logging::logToKibana(std::initializer_list<rt::Value> given, std::source_location place) {
    std::span<const rt::Value> values = given;
    if (values.size() > 2 && values[values.size() - 2] == "mVerbose") {
        if (!values.back().toBool()) return;
        values = values.first(values.size() - 2);
    }
    std::string line = linePrefix(place);
    for (const rt::Value& value : values) line.append(", ").append(value.toString("null"));
    logger.error("%s", line.c_str());
}

}  // namespace game
