#include "data/OverlayUtils.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <set>
#include <stdexcept>

namespace rt::OverlayUtils {
namespace {

constexpr std::size_t WIDEST_GAP = 1000;  // between the end of a list and an element that is set beyond it

void applyToObject(Value& base, std::string_view key, const Value& change) {
    if (key.starts_with(DELETE_KEY)) {
        for (const Value& name : change.elements()) base.remove(unescapeKey(name.toString()));
    } else if (key.starts_with(REPLACEMENT_KEY)) {
        base.set(key.substr(1), change);
    } else {
        const std::string_view name = unescapeKey(key);
        base.set(name, change.isObject() && base.has(name) ? apply(base[name], change) : change);
    }
}

void applyToArray(Value& base, std::string_view key, const Value& change) {
    if (key == TRUNCATE_KEY) {
        if (change.isNumber() && change.toInt() >= 0) base.truncate(std::size_t(change.toInt()));
        return;
    }
    if (key == APPEND_KEY) {
        for (const Value& item : change.elements()) base.add(item);
        return;
    }
    const bool replaces = key.starts_with(REPLACEMENT_KEY);
    if (replaces) key.remove_prefix(1);
    std::size_t index = 0;
    const auto [end, error] = std::from_chars(key.begin(), key.end(), index);
    if (error != std::errc() || end != key.end() || index > base.size() + WIDEST_GAP) return;
    if (replaces || !change.isObject())
        base.setElement(index, change);
    else if (index < base.size())
        base.setElement(index, apply(base[index], change));
}

// About the length of the value's JSON.
int costOf(const Value& value) {
    if (value.isText()) return int(value.text().size()) + 2;
    if (!value.isArray() && !value.isObject()) return int(value.toString("null").size());
    int cost = 1;
    for (const Value& item : value.elements()) cost += 1 + costOf(item);
    for (const auto& [key, member] : value.members()) cost += 4 + int(key.size()) + costOf(member);
    return cost;
}

struct Node {
    Value overlay = Value::object();
    int cost = 0;

    void replace(const std::string& key, const Value& value) {
        overlay.set(value.isObject() ? std::string(REPLACEMENT_KEY) + key : escapeKey(key), value);
    }
    void change(const std::string& key, const Value& from, const Value& to);
};

Node compareObjects(const Value& from, const Value& to) {
    Node node;
    Value unchanged = Value::object();
    for (const auto& [key, value] : to.members()) {
        if (from[key] == value) {
            unchanged.set(key, value);
            continue;
        }
        if (from.has(key) && value.isObject() && !from[key].isObject()) ++node.cost;
        node.change(key, from[key], value);
    }
    node.cost -= costOf(unchanged) - 1;

    std::set<std::string> deleted;
    for (const auto& [key, value] : from.members())
        if (!to.has(key)) deleted.insert(key);
    Value names;
    for (const std::string& key : deleted) {
        names.add(escapeKey(key));
        node.cost += int(key.size()) + 1;
    }
    if (!deleted.empty()) node.cost += 6;
    node.overlay.set(DELETE_KEY, names);
    return node;
}

Node compareArrays(const Value& from, const Value& to) {
    Node node;
    Value unchanged = Value::array(), appended;
    for (std::size_t i = 0; i < to.size(); ++i) {
        if (i >= from.size()) {
            appended.add(to[i]);
        } else if (from[i] == to[i]) {
            unchanged.add(to[i]);
        } else {
            node.cost += 3 + int(std::to_string(i).size());
            node.change(std::to_string(i), from[i], to[i]);
        }
    }
    node.cost -= costOf(unchanged) - 1;
    if (from.size() != to.size()) node.cost += 6;
    node.overlay.set(APPEND_KEY, appended);
    if (from.size() > to.size()) node.overlay.set(TRUNCATE_KEY, to.size());
    return node;
}

void Node::change(const std::string& key, const Value& from, const Value& to) {
    if (from.kind() != to.kind() || (!to.isObject() && !to.isArray())) return replace(key, to);
    const Node child = to.isObject() ? compareObjects(from, to) : compareArrays(from, to);
    if (child.cost >= 0) return replace(key, to);
    overlay.set(escapeKey(key), child.overlay);
    cost += child.cost;
}

Node compareDocuments(const Value& from, const Value& to) {
    if (from.isNothing()) throw std::invalid_argument("from");
    if (to.isNothing()) throw std::invalid_argument("to");
    return from.isArray() && to.isArray() ? compareArrays(from, to) : compareObjects(from, to);
}

}  // namespace

Value apply(Value base, const Value& overlay) {
    for (const auto& [key, change] : overlay.members()) {
        if (base.isObject()) applyToObject(base, key, change);
        if (base.isArray()) applyToArray(base, key, change);
    }
    return base;
}

Value constructOverlay(const Value& from, const Value& to) {
    return compareDocuments(from, to).overlay;
}

int getOverlayCost(const Value& from, const Value& to) {
    return compareDocuments(from, to).cost;
}

std::string escapeKey(std::string_view key) {
    return std::string(key.find_first_of("\\=-") == 0 ? "\\" : "").append(key);
}

std::string_view unescapeKey(std::string_view key) {
    return key.starts_with('\\') ? key.substr(1) : key;
}

}  // namespace rt::OverlayUtils
