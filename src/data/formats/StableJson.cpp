#include "data/formats/StableJson.h"

#include "data/ObjectUtil.h"
#include "data/formats/Json.h"

namespace rt {
namespace {

constexpr std::size_t INDENT = 4;

void write(const Value& value, std::size_t depth, std::string& out) {
    if (value.empty()) {
        out += toJson(value);
        return;
    }
    out += value.isArray() ? '[' : '{';
    const char* separator = "\n";
    const auto beginLine = [&] {
        out.append(std::exchange(separator, ",\n")).append((depth + 1) * INDENT, ' ');
    };
    for (const Value& element : value.elements()) {
        beginLine();
        write(element, depth + 1, out);
    }
    const Value sorted = value.isObject() ? ObjectUtil::sortedByKey(value) : Value();
    for (const auto& [name, member] : sorted.members()) {
        beginLine();
        out.append(toJson(name)).append(":");
        write(member, depth + 1, out);
    }
    out.append("\n").append(depth * INDENT, ' ') += value.isArray() ? ']' : '}';
}

}  // namespace

std::string toStableJson(const Value& value) {
    std::string out;
    write(value, 0, out);
    return out;
}

}  // namespace rt
