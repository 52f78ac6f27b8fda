#include "data/Record.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

namespace rt {

void detail::expectKind(const Value& value, Value::Kind kind) {
    constexpr std::size_t LONGEST_QUOTE = 40;
    if (value.kind() == kind || value.isNothing()) return;
    const std::string expected = kind == Value::Kind::Array ? "a list" : "an object";
    throw LoadError("expected " + expected + ", found " + toJson(value).substr(0, LONGEST_QUOTE));
}

void detail::readAt(const Value& place, ReadInto read, const Value& value, void* target) {
    try {
        read(value, target);
    } catch (const LoadError& error) {
        throw LoadError(place.toString() + ": " + error.what());
    }
}

FieldList::FieldList(std::initializer_list<Field> fields) : _fields(fields) {}

FieldList::FieldList(const FieldList& base, std::initializer_list<Field> fields) : _fields(base._fields) {
    _fields.insert(_fields.end(), fields);
}

void FieldList::read(const Value& document, void* record) const {
    detail::expectKind(document, Value::Kind::Object);
    for (const Field& field : _fields) {
        const Value& member = document[field._name];
        if (member.isAbsent()) continue;
        try {
            detail::readAt(field._name, field._read, member, static_cast<char*>(record) + field._offset);
        } catch (const LoadError&) {
            if (member != "") throw;  // some documents have "" in place of an empty list or record
        }
    }
}

Value FieldList::write(const void* record) const {
    Value document = Value::object();
    for (const Field& field : _fields)
        document.set(field._name, field._write(static_cast<const char*>(record) + field._offset));
    return document;
}

}  // namespace rt
