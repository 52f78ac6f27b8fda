#include "board/metrics/LevelHash.h"

#include "board/definitions/LevelDef.h"
#include "data/formats/Json.h"
#include "data/formats/Md5.h"

namespace game {
namespace {

std::string toStableJson(const rt::Value& value, const std::string& indent) {
    if (value.empty()) return rt::toJson(value);

    const std::string inner = indent + "  ";
    std::vector<rt::Value::Member> members(value.members().begin(), value.members().end());
    std::ranges::sort(members, {}, &rt::Value::Member::key);
    std::string lines;
    const auto addLine = [&](const std::string& line) {
        lines += (lines.empty() ? "\n" : ",\n") + inner + line;
    };
    for (const rt::Value& element : value.elements()) addLine(toStableJson(element, inner));
    for (const auto& [key, member] : members) addLine(rt::toJson(key) + ":" + toStableJson(member, inner));
    return value.isArray() ? "[" + lines + "\n" + indent + "]" : "{" + lines + "\n" + indent + "}";
}

}  // namespace

std::string toStableJson(const rt::Value& value) {
    return toStableJson(value, "");
}

std::string levelHash(const LevelDef& level) {
    return rt::md5(toStableJson(level.toJSONObject()));
}

}  // namespace game
