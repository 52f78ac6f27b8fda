#include "data/ObjectUtil.h"

#include "data/formats/Json.h"

namespace rt::ObjectUtil {

static bool isContainer(const Value& value) {
    return value.isObject() || value.isArray();
}

bool looselyEqual(const Value& a, const Value& b) {
    if (isContainer(a)) return equalObject(a, b);
    if (a.isNothing() || b.isNothing()) return a.isNothing() && b.isNothing();
    return a.isText() && b.isText() ? a == b : a.toDouble() == b.toDouble();
}

bool isEmptyObject(const Value& object) {
    return object.empty();
}

bool isNullValuesObject(const Value& object) {
    return std::ranges::all_of(object.members(), &Value::isNull, &Value::Member::value);
}

bool equalObject(const Value& a, const Value& b) {
    if (!a.toBool() || !b.toBool()) return a.toBool() == b.toBool();
    if (!isContainer(a)) return looselyEqual(a, b);
    if (a.kind() != b.kind() || a.size() != b.size()) return false;
    const auto bHas = [&](const Value::Member& m) { return b.has(m.key) && looselyEqual(m.value, b[m.key]); };
    return std::ranges::all_of(a.members(), bHas) &&
           std::ranges::equal(a.elements(), b.elements(), looselyEqual);
}

std::vector<Value> objectToArray(const Value& object) {
    return concatObjectsToArray({object});
}

std::vector<std::string> objectKeyToArray(const Value& object) {
    std::vector<std::string> keys;
    for (const auto& [key, value] : object.members()) keys.push_back(key);
    return keys;
}

std::vector<Value> concatObjectsToArray(std::initializer_list<Value> objects) {
    std::vector<Value> values;
    for (const Value& object : objects)
        for (const auto& [key, value] : object.members())
            if (value.toBool()) values.push_back(value);
    return values;
}

Value concatObjectsToObject(std::initializer_list<Value> objects) {
    Value all = Value::object();
    for (const Value& object : objects)
        for (const auto& [key, value] : object.members()) all.set(key, value);
    return all;
}

Value objectValuesFromPropertyNames(const Value& object) {
    Value names = Value::object();
    for (const auto& [key, value] : object.members()) names.set(key, key);
    return names;
}

Value sortedByKey(const Value& object) {
    std::vector<std::string> keys = objectKeyToArray(object);
    std::ranges::sort(keys);
    Value sorted = Value::object();
    for (const std::string& key : keys) sorted.set(key, object[key]);
    return sorted;
}

bool validJSON(std::string_view text) {
    return tryParseJson(text).has_value();
}

}  // namespace rt::ObjectUtil
