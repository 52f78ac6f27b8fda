#include "board/definitions/PieceData.h"

#include "data/Value.h"

#include <cmath>

namespace game {

struct PieceData::Node {
    rt::Name key;
    rt::Name text;
    double number = 0;
    std::vector<PieceData> items;
};

bool PieceData::truthy() const {
    switch (_kind) {
    case Kind::Absent:
    case Kind::Null: return false;
    case Kind::Flag:
    case Kind::Number: return asNumber() != 0;
    case Kind::Text: return !_node->text.empty();
    default: return true;
    }
}

double PieceData::asNumber(double fallback) const {
    if (!given()) return fallback;
    return _node ? _node->number : _number;
}

rt::Name PieceData::asName(rt::Name fallback) const {
    return isText() ? _node->text : fallback;
}

PieceData PieceData::operator[](rt::Name key) const {
    if (!isRecord()) return {};
    for (const PieceData& member : items())
        if (member._node->key == key) return member;
    return {};
}

std::span<const PieceData> PieceData::items() const {
    if (!_node) return {};
    return _node->items;
}

rt::Name PieceData::key() const {
    return _node ? _node->key : rt::Name();
}

std::vector<rt::Name> PieceData::asNames() const {
    if (isText()) return {asName()};
    std::vector<rt::Name> names;
    for (const PieceData& item : items())
        if (item.isText()) names.push_back(item.asName());
    return names;
}

rt::Value PieceData::toValue() const {
    switch (_kind) {
    case Kind::Absent: return {};
    case Kind::Null: return nullptr;
    case Kind::Flag: return truthy();
    case Kind::Number: return asNumber() == _number ? rt::Value(_number) : rt::Value(asNumber());
    case Kind::Text: return asName().text();
    default: break;
    }
    rt::Value value = isList() ? rt::Value::array() : rt::Value::object();
    for (const PieceData& item : items()) {
        if (isList())
            value.add(item.toValue());
        else
            value.set(item.key(), item.toValue());
    }
    return value;
}

PieceDataStore::PieceDataStore() = default;
PieceDataStore::~PieceDataStore() = default;

PieceData PieceDataStore::keep(const rt::Value& value) {
    return keep(value, {});
}

PieceData PieceDataStore::keep(const rt::Value& value, rt::Name key) {
    using Kind = PieceData::Kind;
    constexpr Kind KINDS[]{Kind::Absent, Kind::Null, Kind::Flag, Kind::Number,
                           Kind::Number, Kind::Text, Kind::List, Kind::Record};
    constexpr double LARGEST_COUNT = 1e9;  // leaves room to add two of them

    PieceData::Node& node = *_nodes.emplace_back(std::make_unique<PieceData::Node>());
    node.key = key;
    if (value.isText()) node.text = rt::Name::of(value.text());
    if (!value.isArray() && !value.isObject() && std::isfinite(value.toDouble()))
        node.number = value.toDouble();
    for (const rt::Value& element : value.elements()) node.items.push_back(keep(element, {}));
    for (const auto& [name, member] : value.members()) node.items.push_back(keep(member, rt::Name::of(name)));

    PieceData data;
    data._kind = KINDS[int(value.kind())];
    data._number = int(std::clamp(node.number, -LARGEST_COUNT, LARGEST_COUNT));
    data._node = &node;
    return data;
}

}  // namespace game
