#include "data/formats/CSVUtil.h"

namespace rt::CSVUtil {

static std::string convertValue(const Value& value) {
    if (value.isArray()) return convertArray(value);
    return value.isObject() ? convertObject(value) : value.toString();
}

std::string convertObject(const Value& object) {
    std::string lines;
    for (const auto& [key, value] : object.members()) {
        const bool startsOnItsOwnLine = value.isObject() && !value.empty();
        lines += key + (startsOnItsOwnLine ? ",\n" : ",") + convertValue(value) + "\n";
    }
    return lines;
}

std::string convertArray(const Value& array) {
    std::string lines;
    for (const Value& element : array.elements()) lines += convertValue(element) + "\n";
    return lines;
}

}  // namespace rt::CSVUtil
