// Paths into documents, and the deltas in which changes travel between the game and its server
//
// A path is keys joined by "." with indexes in brackets: "bag.items[2]". A backslash makes the next "." or
// "[" part of a key. A delta is a list of entries, applied in order:
//
//     ["bag.size", 3]       sets "size" to 3
//     ["bag.size"]          deletes "size"
//     ["bag.items[2]"]      makes the list two elements long
//     ["bag.items<<", 7]    appends 7 to the list
#pragma once
#include "data/Errors.h"
#include "data/Value.h"

#include <functional>
#include <optional>
#include <variant>
#include <vector>

namespace rt {

struct DataError : LoadError {
    explicit DataError(const std::string& message, const std::string& at = {})
        : LoadError(at.empty() ? message : message + " at path " + at), path(at) {}

    std::string path;
};

}  // namespace rt

namespace rt::DataUtils {

using Component = std::variant<std::string, std::uint32_t>;  // a key or an index
using Components = std::vector<Component>;

std::optional<Components> splitObjPath(std::string_view path);  // none for a path that is invalid

// ---- deltas ----

Value getDelta(const Value& before, const Value& after);  // ignores changes to NaN or an infinity

// Both throw a DataError for a delta that is malformed, nests too deep or asks for absurdly long lists.
Value applyDelta(Value target, const Value& delta);
void applyDeltaInPlace(Value& target, const Value& delta);  // the entries before a bad one stay applied

// ---- looking up; a missing member gives an absent Value ----

const Value& getProperty(const Value& tree, std::string_view path);
const Value& getPropertyByKeyComponents(const Value& tree, const Components&);
bool hasProperty(const Value& tree, std::string_view path, std::optional<Value::Kind> = {});
bool hasPropertyByKeyComponents(const Value& tree, const Components&);
Value opt(const Value& tree, const Value& otherwise, const Components&);
void setProperty(Value& tree, std::string_view path, Value);  // does nothing if the parent is missing

// ---- whole trees ----

using Visitor = std::function<bool(const Value&, const std::string& path)>;  // true stops the walk
bool visit(const Value&, const Visitor&);

const Value& validate(const Value&);  // throws a DataError if anything in it is absent
inline Value cloneData(const Value& value) {
    return validate(value);
}
std::string findPath(const Value& root, const Value& sought);  // throws a DataError if it is not there
Value mergeData(const Value& value, Value into);               // adds what `into` lacks, and joins lists
std::string toString(const Value&);                            // for messages
std::string_view typeName(const Value&);
int depthOf(const Value&);
inline int length(const Value& value) {
    return int(value.size());
}

}  // namespace rt::DataUtils
