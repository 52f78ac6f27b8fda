// AMF3 lets a value refer to a text, a class or a container that came before it. A reference costs the reader
// nothing, since values share their contents. But code that walks the document visits every repetition:
// thirty arrays that each hold the one before twice make a billion values. So the reader counts how large and
// how deep the document would be without references, and refuses one that is far beyond any file of ours.
#include "data/formats/Amf3.h"

#include "data/Errors.h"
#include "data/formats/Json.h"

#include <algorithm>
#include <bit>

namespace rt {
namespace {

enum class Marker : std::uint8_t {
    Undefined,
    Null,
    False,
    True,
    Integer,
    Double,
    Text,
    XmlDocument,
    Date,
    Array,
    Object,
    Xml,
    ByteArray,
    IntVector,
    UintVector,
    DoubleVector,
    ObjectVector,
    Dictionary
};

constexpr std::int64_t SMALLEST_INTEGER = -(1 << 28), LARGEST_INTEGER = (1 << 28) - 1;
constexpr std::uint32_t U29_MASK = (1u << 29) - 1;
constexpr std::size_t MAX_WEIGHT = 256 << 20;  // roughly in bytes of memory

class Reader {
public:
    Reader(std::string_view bytes, std::string_view sourceName) : _bytes(bytes), _sourceName(sourceName) {}

    bool atEnd() const { return _position == _bytes.size(); }

    Value readDocument() {
        beginDocument();
        return readValue();
    }

    std::vector<Amf3Bundle::Payload> readPayloads() {
        beginDocument();
        const auto marker = Marker(readBigEndian(1));
        const std::uint32_t header = readU29();
        _containers.emplace_back();
        if (marker != Marker::Array || !(header & 1) || !readText().empty()) fail("no list of payloads");
        std::vector<Amf3Bundle::Payload> payloads;
        for (std::uint32_t i = 0; i < header >> 1; ++i) payloads.push_back(readPayload());
        return payloads;
    }

    [[noreturn]] void fail(std::string_view reason) const {
        throw LoadError(std::string(_sourceName) + ", byte " + std::to_string(_position) + ": " +
                        std::string(reason));
    }

private:
    struct Class {
        std::vector<std::string_view> sealedNames;
        bool isDynamic;
    };
    struct Container {
        Value value;                            // absent while it is being read
        std::optional<std::string_view> bytes;  // set instead of `value` for a payload that is a byte array
        std::size_t weight = 0;
        int height = 0;
    };

    void beginDocument() {
        _texts.clear();
        _classes.clear();
        _containers.clear();
    }

    Amf3Bundle::Payload readPayload() {
        weigh(sizeof(Amf3Bundle::Payload));
        const auto marker = Marker(_position < _bytes.size() ? _bytes[_position] : 0);
        if (marker != Marker::Text && marker != Marker::ByteArray) return {{}, readValue()};
        ++_position;
        if (marker == Marker::Text) return {readText(), {}};
        const std::uint32_t header = readU29();
        if (!(header & 1)) {
            const Container& container = earlier(_containers, header >> 1);
            weigh(container.weight);
            return {container.bytes, container.value};
        }
        const std::string_view bytes = take(header >> 1);
        weigh(bytes.size());
        _containers.push_back({{}, bytes, bytes.size()});
        return {bytes, {}};
    }

    Value readValue() {
        weigh(sizeof(Value));
        const auto marker = Marker(readBigEndian(1));
        switch (marker) {
        case Marker::Undefined: return {};
        case Marker::Null: return nullptr;
        case Marker::False: return false;
        case Marker::True: return true;
        case Marker::Integer: return std::int32_t(readU29() << 3) >> 3;
        case Marker::Double: return readDouble();
        case Marker::Text: return readText();
        default: break;
        }
        if (marker > Marker::Dictionary) fail("unknown kind of value");
        const std::uint32_t header = readU29();
        return header & 1 ? readContainer(marker, header >> 1) : repeatContainer(header >> 1);
    }

    Value readContainer(Marker marker, std::uint32_t header) {
        const std::size_t slot = _containers.size(), weightBefore = _weight;
        _containers.emplace_back();
        const int deepestBefore = std::exchange(_deepest, 0);
        reachDepth(++_depth);
        Value value = readContents(marker, header);
        --_depth;
        _containers[slot] = {value, {}, _weight - weightBefore, _deepest - _depth};
        reachDepth(deepestBefore);
        return value;
    }

    Value repeatContainer(std::size_t slot) {
        const Container& container = earlier(_containers, slot);
        if (container.bytes) {
            weigh(container.weight);
            return *container.bytes;
        }
        if (container.value.isAbsent()) fail("a value contains itself");
        weigh(container.weight);
        reachDepth(_depth + container.height);
        return container.value;
    }

    Value readContents(Marker marker, std::uint32_t header) {
        switch (marker) {
        case Marker::Date: return readDouble();
        case Marker::Array: return readArray(header);
        case Marker::Object: return readObject(header);
        case Marker::Dictionary: return readDictionary(header);
        case Marker::XmlDocument:
        case Marker::Xml:
        case Marker::ByteArray: weigh(header); return take(header);
        default: return readVector(marker, header);
        }
    }

    // An array with named members becomes an object, in which its elements are called "0", "1" and so on.
    Value readArray(std::uint32_t length) {
        Value named = readNamedMembers({});
        Value array = Value::array();
        for (std::uint32_t i = 0; i < length; ++i) array.add(readValue());
        if (named.isAbsent()) return array;
        for (std::uint32_t i = 0; i < length; ++i) named.set(std::to_string(i), array[i]);
        return named;
    }

    Value readObject(std::uint32_t header) {
        const Class type = header & 1 ? readClass(header >> 1) : earlier(_classes, header >> 1);
        Value object = Value::object();
        for (std::string_view name : type.sealedNames) {
            weigh(name.size());
            object.set(name, readValue());
        }
        return type.isDynamic ? readNamedMembers(std::move(object)) : object;
    }

    const Class& readClass(std::uint32_t header) {
        if (header & 1) fail("an object in a format of its own");
        Class type{{}, (header & 2) != 0};
        readText();  // the class's alias, which nothing uses
        for (std::uint32_t i = 0; i < header >> 2; ++i) type.sealedNames.push_back(readText());
        return _classes.emplace_back(std::move(type));
    }

    Value readNamedMembers(Value object) {
        for (auto name = readText(); !name.empty(); name = readText()) object.set(name, readValue());
        return object;
    }

    Value readDictionary(std::uint32_t size) {
        take(1);  // whether the dictionary's keys are weak references
        Value object = Value::object();
        for (std::uint32_t i = 0; i < size; ++i) {
            const std::string key = readValue().toString();
            object.set(key, readValue());
        }
        return object;
    }

    Value readVector(Marker marker, std::uint32_t length) {
        take(1);                                         // whether the vector's length is fixed
        if (marker == Marker::ObjectVector) readText();  // the alias of the elements' class
        weigh(length * sizeof(Value));
        Value array = Value::array();
        for (std::uint32_t i = 0; i < length; ++i) {
            switch (marker) {
            case Marker::IntVector: array.add(std::int32_t(readBigEndian(4))); break;
            case Marker::UintVector: array.add(readBigEndian(4)); break;
            case Marker::DoubleVector: array.add(readDouble()); break;
            default: array.add(readValue());
            }
        }
        return array;
    }

    std::string_view readText() {
        const std::uint32_t header = readU29();
        const std::string_view text = header & 1 ? take(header >> 1) : earlier(_texts, header >> 1);
        if (header & 1 && !text.empty()) _texts.push_back(text);
        weigh(sizeof text + text.size());
        return text;
    }

    // Each byte has seven bits of the number, and a high bit that says whether another byte follows. A fourth
    // byte has eight bits of the number.
    std::uint32_t readU29() {
        std::uint32_t number = 0;
        for (int i = 0; i < 3; ++i) {
            const auto byte = std::uint32_t(readBigEndian(1));
            number = number << 7 | (byte & 0x7f);
            if (byte < 0x80) return number;
        }
        return number << 8 | std::uint32_t(readBigEndian(1));
    }

    double readDouble() { return std::bit_cast<double>(readBigEndian(8)); }

    std::uint64_t readBigEndian(std::size_t count) {
        std::uint64_t number = 0;
        for (const char byte : take(count)) number = number << 8 | std::uint8_t(byte);
        return number;
    }

    std::string_view take(std::size_t count) {
        if (count > _bytes.size() - _position) fail("the data ends too early");
        return _bytes.substr(std::exchange(_position, _position + count), count);
    }

    template <class T> const T& earlier(const std::vector<T>& table, std::size_t slot) const {
        if (slot >= table.size()) fail("a reference to nothing");
        return table[slot];
    }

    void weigh(std::size_t bytes) {
        _weight += bytes;
        if (_weight > MAX_WEIGHT) fail("too large");
    }

    void reachDepth(int depth) {
        if (depth > MAX_NESTING) fail("nested too deeply");
        _deepest = std::max(_deepest, depth);
    }

    const std::string_view _bytes, _sourceName;
    std::size_t _position = 0, _weight = 0;
    int _depth = 0, _deepest = 0;
    std::vector<std::string_view> _texts;
    std::vector<Class> _classes;
    std::vector<Container> _containers;
};

// Writes no references: compression finds the repetitions just as well.
class Encoder {
public:
    std::string take() { return std::move(_out); }

    void write(const Value& value) {
        switch (value.kind()) {
        case Value::Kind::Absent: return mark(Marker::Undefined);
        case Value::Kind::Null: return mark(Marker::Null);
        case Value::Kind::Bool: return mark(value.toBool() ? Marker::True : Marker::False);
        case Value::Kind::Int: return writeInteger(value.toInt64());
        case Value::Kind::Double: return writeDouble(value.toDouble());
        case Value::Kind::Text: mark(Marker::Text); return writeText(value.text());
        case Value::Kind::Array: return writeArray(value);
        case Value::Kind::Object: return writeObject(value);
        }
    }

    void writePayloads(std::span<const Value> payloads) {
        mark(Marker::Array);
        writeLength(payloads.size());
        writeText("");
        for (const Value& payload : payloads)
            payload.isText() ? writeByteArray(payload.text()) : write(payload);
    }

private:
    void writeByteArray(std::string_view bytes) {
        mark(Marker::ByteArray);
        writeText(bytes);
    }

    void writeInteger(std::int64_t number) {
        if (number < SMALLEST_INTEGER || number > LARGEST_INTEGER) return writeDouble(double(number));
        mark(Marker::Integer);
        writeU29(std::uint32_t(number) & U29_MASK);
    }

    void writeDouble(double number) {
        mark(Marker::Double);
        for (int shift = 56; shift >= 0; shift -= 8)
            _out += char(std::bit_cast<std::uint64_t>(number) >> shift);
    }

    void writeArray(const Value& array) {
        mark(Marker::Array);
        writeLength(array.size());
        writeText("");
        for (const Value& element : array.elements()) write(element);
    }

    // The empty name ends a list of members, so an object that uses it is written as a dictionary.
    void writeObject(const Value& object) {
        constexpr std::uint32_t DYNAMIC_WITHOUT_SEALED_MEMBERS = 0x0b;
        if (object.has("")) return writeDictionary(object);
        mark(Marker::Object);
        writeU29(DYNAMIC_WITHOUT_SEALED_MEMBERS);
        writeText("");
        for (const auto& [key, value] : object.members()) {
            writeText(key);
            write(value);
        }
        writeText("");
    }

    void writeDictionary(const Value& object) {
        mark(Marker::Dictionary);
        writeLength(object.size());
        _out += '\0';
        for (const auto& [key, value] : object.members()) {
            write(key);
            write(value);
        }
    }

    void writeText(std::string_view text) {
        writeLength(text.size());
        _out += text;
    }

    void writeLength(std::size_t length) {
        require(length <= LARGEST_INTEGER, "A value is too long for AMF3");
        writeU29(std::uint32_t(length << 1 | 1));
    }

    void writeU29(std::uint32_t number) {
        const bool needsFourBytes = number >= 1u << 21;
        for (int shift = needsFourBytes ? 22 : 14; shift >= 7; shift -= 7)
            if (needsFourBytes || number >> shift) _out += char(number >> shift | 0x80);
        _out += char(needsFourBytes ? number : number & 0x7f);
    }

    void mark(Marker marker) { _out += char(marker); }

    std::string _out;
};

}  // namespace

Value readAmf3(std::string_view bytes, std::string_view sourceName) {
    Reader reader(bytes, sourceName);
    Value value = reader.readDocument();
    if (!reader.atEnd()) reader.fail("more data follows the value");
    return value;
}

std::vector<Value> readAmf3Sequence(std::string_view bytes, std::string_view sourceName) {
    Reader reader(bytes, sourceName);
    std::vector<Value> values;
    while (!reader.atEnd()) values.push_back(reader.readDocument());
    return values;
}

Amf3Bundle readAmf3Bundle(std::string_view bytes, std::string_view sourceName) {
    Reader reader(bytes, sourceName);
    Amf3Bundle bundle;
    bundle.types = reader.readDocument();
    bundle.names = reader.readDocument();
    bundle.payloads = reader.readPayloads();
    if (!reader.atEnd()) reader.fail("more data follows the payloads");
    return bundle;
}

std::string writeAmf3(const Value& value) {
    Encoder writer;
    writer.write(value);
    return writer.take();
}

std::string writeAmf3Payloads(std::span<const Value> payloads) {
    Encoder writer;
    writer.writePayloads(payloads);
    return writer.take();
}

}  // namespace rt
