#include "data/DataUtils.h"

#include "data/Log.h"
#include "data/formats/Json.h"

#include <algorithm>
#include <cmath>

namespace rt::DataUtils {
namespace {

constexpr Logger LOG = getLogger("DataUtils");

constexpr std::string_view APPEND = "<<";
constexpr int DEEPEST = MAX_NESTING - 16;  // a save wraps the tree in a few more levels
constexpr std::size_t MOST_PADDING = 100'000;
// Removing a member of an object moves all members behind it, which is slow in a large object. So each
// removal adds the object's number of members to a sum, and a delta whose sum exceeds this is refused.
constexpr std::size_t MOST_MOVED = 5'000'000;

using Steps = std::span<const Component>;

const Value& child(const Value& parent, const Component& step) {
    return std::visit([&](const auto& place) -> const Value& { return parent[place]; }, step);
}

void putChild(Value& parent, const Component& step, Value value) {
    if (const auto* key = std::get_if<std::string>(&step))
        parent.set(*key, std::move(value));
    else
        parent.setElement(std::get<std::uint32_t>(step), std::move(value));
}

// A child that was taken out has only one owner, so changing it copies nothing.
Value takeChild(Value& parent, const Component& step) {
    Value taken = child(parent, step);
    putChild(parent, step, nullptr);
    return taken;
}

class DeltaReader {
public:
    void apply(Value& target, const Value& entry) {
        auto steps = entry.isArray() && entry[0].isText() ? splitObjPath(entry[0].text()) : std::nullopt;
        if (!steps) throw DataError("Invalid delta entry");
        if (steps->size() + std::size_t(depthOf(entry[1])) > DEEPEST)
            throw DataError("The delta nests too deep");

        Change change = entry.size() == 1 ? Change::Delete : Change::Set;
        if (auto* key = std::get_if<std::string>(&steps->back()); key && key->find(APPEND) != key->npos) {
            key->erase(key->find(APPEND), APPEND.size());
            change = Change::Append;
        }
        walk(target, *steps, change, entry[1].isAbsent() ? nullptr : entry[1]);
    }

private:
    enum class Change { Set, Delete, Append };

    void walk(Value& container, Steps steps, Change change, const Value& value) {
        const Component& step = steps.front();
        makeRoom(container, step);
        if (steps.size() == 1 && change == Change::Set) return putChild(container, step, value);
        if (steps.size() == 1 && change == Change::Delete) return erase(container, step);

        Value inner = takeChild(container, step);
        const auto putBack = [&] { putChild(container, step, std::move(inner)); };
        try {
            if (steps.size() == 1)
                inner.add(value);
            else
                walk(inner, steps.subspan(1), change, value);
        } catch (const DataError&) {
            putBack();
            throw;
        }
        putBack();
    }

    void makeRoom(Value& container, const Component& step) {
        const auto* index = std::get_if<std::uint32_t>(&step);
        if (!index && !container.isObject()) container = Value::object();
        if (index && !container.isArray()) container = Value::array();
        if (!index || *index <= container.size()) return;
        _padding += *index - container.size();
        if (_padding > MOST_PADDING) throw DataError("The delta asks for too long a list");
        container.setElement(*index - 1, nullptr);
    }

    void erase(Value& container, const Component& step) {
        const auto* key = std::get_if<std::string>(&step);
        if (!key) return container.truncate(std::get<std::uint32_t>(step));
        _moved += container.size();
        if (_moved > MOST_MOVED) throw DataError("The delta takes out too much one by one");
        container.remove(*key);
    }

    std::size_t _padding = 0, _moved = 0;
};

bool isInvalidNumber(const Value& value) {
    return value.kind() == Value::Kind::Double && !std::isfinite(value.toDouble());
}

std::string escaped(std::string_view key) {
    std::string text;
    for (const char letter : key) {
        if (letter == '.' || letter == '[') text += '\\';
        text += letter;
    }
    return text;
}

class DeltaWriter {
public:
    // Returns true if a member is an object, or a list, in both versions. Such a member is compared part by
    // part.
    bool compareMembers(const Value& before, const Value& after, const std::string& prefix) {
        bool recursed = false;
        for (const auto& [key, old] : before.members()) {
            if (isInvalidNumber(old)) LOG.error("Detected invalid number in delta: %s", key.c_str());
            const Value& now = after[key];
            recursed |= areContainers(old, now);
            if (old != now) compare(old, now, prefix + escaped(key), key);
        }
        for (const auto& [key, now] : after.members())
            if (!before.has(key)) compare({}, now, prefix + escaped(key), key);
        return recursed;
    }

    Value delta = Value::array();

private:
    static bool areContainers(const Value& a, const Value& b) {
        return a.kind() == b.kind() && (a.isObject() || a.isArray());
    }

    void compare(const Value& old, const Value& now, const std::string& path, const std::string& key) {
        if (isInvalidNumber(now) || (isInvalidNumber(old) && now.isNull())) return;
        if (now.isAbsent())
            delta.add(Value::array({path}));
        else if (!areContainers(old, now))
            delta.add(Value::array({path, now}));
        else if (now.isObject())
            compareObjects(old, now, path);
        else
            compareArrays(old, now, path, key);
    }

    // Sets a flat object as a whole if its changes would take as many entries as it had members.
    void compareObjects(const Value& before, const Value& after, const std::string& path) {
        const std::size_t first = delta.size();
        const bool recursed = compareMembers(before, after, path + ".");
        if (recursed || before.size() <= 1 || delta.size() - first < before.size()) return;
        delta.truncate(first);
        delta.add(Value::array({path, after}));
    }

    void compareArrays(const Value& before, const Value& after, const std::string& path,
                       const std::string& key) {
        const auto pathOf = [&](std::size_t index) { return path + "[" + std::to_string(index) + "]"; };
        for (std::size_t i = 0; i < after.size(); ++i) {
            if (isInvalidNumber(before[i]))
                LOG.error("Detected invalid number in delta array: %s", key.c_str());
            const Value now = after[i].isAbsent() ? nullptr : after[i];
            if (before[i] != now) compare(before[i], now, pathOf(i), key);
        }
        if (after.size() < before.size()) delta.add(Value::array({pathOf(after.size())}));
    }
};

bool visitBelow(const Value& value, const std::string& path, const Visitor& visitor) {
    if (visitor(value, path)) return true;
    for (std::size_t i = 0; i < value.elements().size(); ++i)
        if (visitBelow(value[i], path + "[" + std::to_string(i) + "]", visitor)) return true;
    for (const auto& [key, member] : value.members())
        if (visitBelow(member, path.empty() ? key : path + "." + key, visitor)) return true;
    return false;
}

void setBelow(Value& container, Steps steps, Value value) {
    if (steps.size() > 1) {
        Value inner = takeChild(container, steps.front());
        setBelow(inner, steps.subspan(1), std::move(value));
        return putChild(container, steps.front(), std::move(inner));
    }
    const auto* index = std::get_if<std::uint32_t>(&steps.front());
    if (container.isObject())
        container.set(index ? std::to_string(*index) : std::get<std::string>(steps.front()),
                      std::move(value));
    else if (index && *index <= container.size() + MOST_PADDING)
        container.setElement(*index, std::move(value));
}

}  // namespace

std::optional<Components> splitObjPath(std::string_view path) {
    Components components;
    std::size_t at = 0;
    const auto next = [&] { return at < path.size() ? path[at++] : (++at, '.'); };
    for (bool isKey = true; at <= path.size();) {
        char letter = next();
        if (isKey) {
            std::string key;
            for (; letter != '.' && letter != '['; letter = next()) {
                if (letter == '\\' && at < path.size()) letter = next();
                if (letter != '\\') key += letter;
            }
            components.emplace_back(std::move(key));
        } else {
            if (letter < '0' || letter > '9') return std::nullopt;
            std::uint64_t index = 0;
            for (; letter >= '0' && letter <= '9'; letter = next())
                if ((index = index * 10 + std::uint64_t(letter - '0')) > UINT32_MAX) return std::nullopt;
            if (letter != ']' && letter != '.' && letter != '[') return std::nullopt;
            components.emplace_back(std::uint32_t(index));
            if (letter == ']') letter = next();
        }
        isKey = letter == '.';
    }
    return components;
}

Value getDelta(const Value& before, const Value& after) {
    DeltaWriter writer;
    writer.compareMembers(before, after, "");
    return writer.delta;
}

Value applyDelta(Value target, const Value& delta) {
    applyDeltaInPlace(target, delta);
    return target;
}

void applyDeltaInPlace(Value& target, const Value& delta) {
    if (!target.isObject())
        throw DataError("Invalid baseObject of type " + std::string(typeName(target)) + ". Must be Object.");
    if (!delta.isNothing() && !delta.isArray()) throw DataError("A delta must be a list");
    DeltaReader reader;
    for (const Value& entry : delta.elements()) reader.apply(target, entry);
}

const Value& getProperty(const Value& tree, std::string_view path) {
    static const Value ABSENT{};
    const auto components = splitObjPath(path);
    return components ? getPropertyByKeyComponents(tree, *components) : ABSENT;
}

const Value& getPropertyByKeyComponents(const Value& tree, const Components& components) {
    const Value* found = &tree;
    for (const Component& step : components) found = &child(*found, step);
    return *found;
}

bool hasProperty(const Value& tree, std::string_view path, std::optional<Value::Kind> kind) {
    const Value& found = getProperty(tree, path);
    return !found.isAbsent() && (!kind || found.kind() == *kind);
}

bool hasPropertyByKeyComponents(const Value& tree, const Components& components) {
    return !getPropertyByKeyComponents(tree, components).isAbsent();
}

Value opt(const Value& tree, const Value& otherwise, const Components& components) {
    const Value& found = getPropertyByKeyComponents(tree, components);
    return found.isAbsent() ? otherwise : found;
}

void setProperty(Value& tree, std::string_view path, Value value) {
    const auto components = splitObjPath(path);
    if (!components) return;
    const Value& parent = getPropertyByKeyComponents(tree, {components->begin(), components->end() - 1});
    if (parent.isObject() || parent.isArray()) setBelow(tree, *components, std::move(value));
}

bool visit(const Value& value, const Visitor& visitor) {
    return visitBelow(value, "", visitor);
}

const Value& validate(const Value& root) {
    visit(root, [](const Value& value, const std::string& path) {
        if (value.isAbsent()) throw DataError("Invalid data type 'void'", path);
        return false;
    });
    return root;
}

std::string findPath(const Value& root, const Value& sought) {
    std::string found;
    const auto isIt = [&](const Value& value, const std::string& path) {
        found = path;
        return value == sought;
    };
    if (visit(root, isIt)) return found;
    throw DataError("Unable to locate object " + toString(sought) + " in root " + toString(root));
}

Value mergeData(const Value& value, Value into) {
    for (const auto& [key, added] : value.members()) {
        Value own = into[key];
        if (own.isAbsent())
            own = added;
        else if (own.isObject())
            own = mergeData(added, own);
        else if (own.isArray() && !added.isArray())
            own.add(added);
        else if (own.isArray())
            for (const Value& element : added.elements()) own.add(element);
        into.set(key, std::move(own));
    }
    return into;
}

std::string toString(const Value& value) {
    if (value.isArray() || value.isObject()) return toJson(value);
    return value.toString(value.isNull() ? "null" : "undefined");
}

std::string_view typeName(const Value& value) {
    constexpr std::string_view NAMES[] = {"void",   "null",   "Boolean", "int",
                                          "Number", "String", "Array",   "Object"};
    return NAMES[int(value.kind())];
}

int depthOf(const Value& value) {
    int deepest = 0;
    for (const Value& element : value.elements()) deepest = std::max(deepest, depthOf(element));
    for (const auto& [key, member] : value.members()) deepest = std::max(deepest, depthOf(member));
    return value.isArray() || value.isObject() ? deepest + 1 : 0;
}

}  // namespace rt::DataUtils
