#pragma once
#include "data/Name.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace rt {
class Value;
}

namespace game {

// A read-only view of data in a level or a definition: a number, a text, a list or a record. Unlike a Value
// it may be read by many threads at once. It is copied like a pointer, and valid as long as its
// PieceDataStore.
class PieceData {
public:
    constexpr PieceData() = default;                                                    // absent
    constexpr explicit PieceData(int number) : _kind(Kind::Number), _number(number) {}  // needs no store
    static constexpr PieceData emptyRecord() {
        PieceData record;
        record._kind = Kind::Record;
        return record;
    }

    bool given() const { return _kind != Kind::Absent; }  // true for null as well
    bool isNumber() const { return _kind == Kind::Number; }
    bool isText() const { return _kind == Kind::Text; }
    bool isList() const { return _kind == Kind::List; }
    bool isRecord() const { return _kind == Kind::Record; }
    bool truthy() const;  // not absent, null, false, 0 or ""

    // "2" reads as 2, and anything that is no number as 0; only absent data gives the fallback.
    int asInt(int fallback = 0) const { return given() ? _number : fallback; }
    double asNumber(double fallback = 0) const;
    bool asBool(bool fallback = false) const { return given() ? truthy() : fallback; }
    rt::Name asName(rt::Name fallback = {}) const;  // the fallback if the data is not a text

    PieceData operator[](rt::Name key) const;  // absent if there is no such member
    std::span<const PieceData> items() const;  // the entries of a list or the members of a record
    rt::Name key() const;                      // its name in the record that it belongs to
    std::vector<rt::Name> asNames() const;     // a list of texts, or one text
    rt::Value toValue() const;

private:
    friend class PieceDataStore;
    enum class Kind : std::uint8_t { Absent, Null, Flag, Number, Text, List, Record };
    struct Node;

    Kind _kind = Kind::Absent;
    int _number = 0;
    const Node* _node = nullptr;
};

class PieceDataStore {
public:
    PieceDataStore();
    ~PieceDataStore();

    PieceData keep(const rt::Value&);

private:
    PieceData keep(const rt::Value&, rt::Name key);

    std::vector<std::unique_ptr<PieceData::Node>> _nodes;
};

}  // namespace game
