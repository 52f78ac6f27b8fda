// Records: plain structs with defaults, and one list of fields for both reading and writing.
//
//     struct NotchConfigVO { int generalNotch = 0; static const rt::FieldList& fields(); };
//
//     const rt::FieldList& NotchConfigVO::fields() {
//         static const rt::FieldList list{{"generalNotch", &NotchConfigVO::generalNotch}};
//         return list;
//     }
//
// A field that the document lacks keeps its default; whatever else the document holds is ignored. Scalars
// convert by the table in Conversions.cpp, so null gives zero or an empty text. Where a list, map or record
// belongs, null means an empty one, and a value of another kind throws a LoadError with its path ("tips: 3:
// expected an object, found 7").
//
// A field may be a bool, a number, a std::string, a Name, a Value, a record, or a std::vector, std::optional,
// std::map or OrderedMap of these. Any other type needs its own `fromValue` and `toValue`, declared beside
// it. A record that has more to do once it is read adds `void afterRead(const Value& document)`.
#pragma once
#include "data/Name.h"
#include "data/OrderedMap.h"
#include "data/Value.h"

#include <bit>
#include <optional>
#include <vector>

namespace rt {

class FieldList;

template <class T>
concept Record = requires {
    { T::fields() } -> std::same_as<const FieldList&>;
};

template <class T>
concept Readable = requires(const Value& value, T& result) {
    fromValue(value, result);
};

template <Readable T> T readRecord(const Value& document) {
    T result{};
    fromValue(document, result);
    return result;
}

// ---- the kinds of field ----

namespace detail {
using ReadInto = void (*)(const Value&, void* target);
void expectKind(const Value&, Value::Kind);  // absent and null pass
void readAt(const Value& place, ReadInto, const Value&, void* target);

template <class T> void readInto(const Value& value, void* target) {
    fromValue(value, *static_cast<T*>(target));
}
}  // namespace detail

template <class T>
concept Scalar = std::is_arithmetic_v<T> || std::same_as<T, std::string> || std::same_as<T, Name> ||
    std::same_as<T, Value>;

template <Scalar T> void fromValue(const Value& value, T& result) {
    if constexpr (std::same_as<T, Value>)
        result = value;
    else if constexpr (std::same_as<T, std::string>)
        result = value.toString();
    else if constexpr (std::same_as<T, Name>)
        result = Name::of(value.toString());
    else if constexpr (std::same_as<T, bool>)
        result = value.toBool();
    else if constexpr (std::floating_point<T>)
        result = T(value.toDouble());
    else
        result = T(sizeof(T) > sizeof(int) ? value.toInt64() : value.toInt());
}

template <Record T> void fromValue(const Value& value, T& result) {
    T::fields().read(value, &result);
    if constexpr (requires { result.afterRead(value); }) result.afterRead(value);
}

template <Readable T> void fromValue(const Value& value, std::optional<T>& result) {
    result.reset();
    if (!value.isNothing()) fromValue(value, result.emplace());
}

template <Readable T> void fromValue(const Value& value, std::vector<T>& result) {
    detail::expectKind(value, Value::Kind::Array);
    result.clear();
    result.reserve(value.size());
    for (const Value& element : value.elements()) {
        T item{};
        detail::readAt(result.size(), detail::readInto<T>, element, &item);
        result.push_back(std::move(item));
    }
}

template <class M>
concept ReadableMap = Scalar<typename M::key_type> && Readable<typename M::mapped_type> && !Record<M>;

template <ReadableMap M> void fromValue(const Value& value, M& result) {
    detail::expectKind(value, Value::Kind::Object);
    result.clear();
    for (const auto& [key, member] : value.members()) {
        auto& entry = result[readRecord<typename M::key_type>(key)];
        detail::readAt(key, detail::readInto<typename M::mapped_type>, member, &entry);
    }
}

// Fields that are an empty optional or an absent Value are left out of the document.
template <class T> Value writeRecord(const T& record) {
    if constexpr (requires { toValue(record); }) {
        return toValue(record);
    } else if constexpr (std::same_as<T, Name>) {
        return record.text();
    } else if constexpr (Scalar<T>) {
        return record;
    } else if constexpr (Record<T>) {
        return T::fields().write(&record);
    } else if constexpr (requires { record.has_value(); }) {
        return record ? writeRecord(*record) : Value();
    } else if constexpr (ReadableMap<T>) {
        Value object = Value::object();
        for (const auto& [key, entry] : record) object.set(writeRecord(key).toString(), writeRecord(entry));
        return object;
    } else {
        Value array = Value::array();
        for (const auto& element : record) array.add(writeRecord(element));
        return array;
    }
}

// ---- the list ----

// A field is data (its name, its offset, how it is read and written), so one loop serves all records.
class Field {
public:
    template <class R, class T>
    Field(const char* name, T R::*member)
        : _name(name), _offset(std::bit_cast<std::ptrdiff_t>(member)), _read(detail::readInto<T>),
          _write(writeFrom<T>) {}

    const char* name() const { return _name; }

private:
    friend class FieldList;
    template <class T> static Value writeFrom(const void* field) {
        return writeRecord(*static_cast<const T*>(field));
    }

    const char* _name;
    std::ptrdiff_t _offset;
    detail::ReadInto _read;
    Value (*_write)(const void*);
};

class FieldList {
public:
    FieldList(std::initializer_list<Field>);
    FieldList(const FieldList& base, std::initializer_list<Field>);  // for a record that derives from another

    void read(const Value& document, void* record) const;
    Value write(const void* record) const;
    std::span<const Field> all() const { return _fields; }

private:
    std::vector<Field> _fields;
};

}  // namespace rt
