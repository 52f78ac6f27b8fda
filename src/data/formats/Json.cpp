#include "data/formats/Json.h"

#include "data/Errors.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <ostream>
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>
#include <vector>

namespace rt {
namespace {

// Puts each value that the parser reads on a stack. A closing bracket turns the values since its opening
// bracket into one list or object.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
public:
    Value result() { return std::move(_stack.front()); }
    bool isTooDeep() const { return _depth > MAX_NESTING; }

    bool Null() { return push(nullptr); }
    bool Bool(bool truth) { return push(truth); }
    bool String(const char* text, unsigned length, bool) { return push(std::string_view(text, length)); }
    bool StartObject() { return ++_depth <= MAX_NESTING; }
    bool StartArray() { return ++_depth <= MAX_NESTING; }

    bool RawNumber(const char* digits, unsigned length, bool) {
        std::int64_t whole = 0;
        const auto [stop, error] = std::from_chars(digits, digits + length, whole);
        if (error == std::errc() && stop == digits + length) return push(whole);
        const double number = textToNumber({digits, length});
        return std::isfinite(number) && push(number);
    }

    bool EndObject(unsigned count) {
        Value object = Value::object();
        for (auto key = _stack.end() - 2 * count; key != _stack.end(); key += 2)
            object.set(key->text(), std::move(key[1]));
        return close(2 * count, std::move(object));
    }

    bool EndArray(unsigned count) {
        Value array = Value::array();
        for (Value& element : std::span(_stack).last(count)) array.add(std::move(element));
        return close(count, std::move(array));
    }

private:
    bool push(Value value) {
        _stack.push_back(std::move(value));
        return true;
    }

    bool close(std::size_t taken, Value container) {
        --_depth;
        _stack.resize(_stack.size() - taken);
        return push(std::move(container));
    }

    std::vector<Value> _stack;
    int _depth = 0;
};

class Printer {
public:
    Printer(JsonLayout layout, KeyOrder order) : _pretty(layout == JsonLayout::Pretty), _order(order) {}

    std::string take() { return std::move(_out); }

    void write(const Value& value) {
        switch (value.kind()) {
        case Value::Kind::Text: return writeText(value.text());
        case Value::Kind::Array: return writeArray(value);
        case Value::Kind::Object: return writeObject(value);
        default: _out += std::isfinite(value.toDouble()) ? value.toString("null") : "null";
        }
    }

private:
    void writeText(std::string_view text) {
        constexpr std::string_view SPECIAL = "\"\\\b\f\n\r\t", ESCAPED = "\"\\bfnrt",
                                   HEX = "0123456789abcdef";
        _out += '"';
        for (const char c : text) {
            if (std::uint8_t(c) >= ' ' && c != '"' && c != '\\')
                _out += c;
            else if (const std::size_t known = SPECIAL.find(c); known != SPECIAL.npos)
                _out.append({'\\', ESCAPED[known]});
            else
                _out.append({'\\', 'u', '0', '0', HEX[c >> 4], HEX[c & 15]});
        }
        _out += '"';
    }

    void writeArray(const Value& array) {
        writeList('[', array.elements(), ']', [this](const Value& element) { write(element); });
    }

    void writeObject(const Value& object) {
        std::vector<const Value::Member*> members;
        for (const auto& member : object.members()) members.push_back(&member);
        if (_order == KeyOrder::Sorted) std::ranges::sort(members, {}, &Value::Member::key);
        writeList('{', members, '}', [this](const Value::Member* member) {
            writeText(member->key);
            _out += _pretty ? ": " : ":";
            write(member->value);
        });
    }

    void writeList(char open, const auto& items, char close, auto writeItem) {
        _out += open;
        ++_depth;
        for (std::size_t i = 0; i < items.size(); ++i) {
            if (i > 0) _out += ',';
            breakLine();
            writeItem(items[i]);
        }
        --_depth;
        if (!items.empty()) breakLine();
        _out += close;
    }

    void breakLine() {
        if (_pretty) _out.append("\n").append(2 * _depth, ' ');
    }

    const bool _pretty;
    const KeyOrder _order;
    std::size_t _depth = 0;
    std::string _out;
};

[[noreturn]] void failAfter(std::string_view textBefore, std::string_view sourceName, const char* reason) {
    const std::size_t line = std::ranges::count(textBefore, '\n') + 1;
    const std::size_t lineStart = textBefore.rfind('\n') + 1;
    throw LoadError(std::string(sourceName) + ":" + std::to_string(line) + ":" +
                    std::to_string(textBefore.size() - lineStart + 1) + ": " + reason);
}

}  // namespace

Value parseJson(std::string_view text, std::string_view sourceName) {
    constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF";
    if (text.starts_with(BYTE_ORDER_MARK)) text.remove_prefix(BYTE_ORDER_MARK.size());

    Builder builder;
    rapidjson::MemoryStream input(text.data(), text.size());
    const auto outcome = rapidjson::Reader().Parse<rapidjson::kParseNumbersAsStringsFlag>(input, builder);
    const std::string_view read = text.substr(0, outcome.IsError() ? outcome.Offset() : input.Tell());
    if (builder.isTooDeep()) failAfter(read, sourceName, "Nested too deeply.");
    if (outcome.Code() == rapidjson::kParseErrorTermination)
        failAfter(read, sourceName, "Number out of range.");
    if (outcome.IsError()) failAfter(read, sourceName, rapidjson::GetParseError_En(outcome.Code()));
    if (read.size() < text.size()) failAfter(read, sourceName, "A zero byte follows the document.");
    return builder.result();
}

std::optional<Value> tryParseJson(std::string_view text) {
    try {
        return parseJson(text);
    } catch (const LoadError&) {
        return std::nullopt;
    }
}

std::string toJson(const Value& value, JsonLayout layout, KeyOrder order) {
    Printer writer(layout, order);
    writer.write(value);
    return writer.take();
}

std::ostream& operator<<(std::ostream& out, const Value& value) {
    return out << (value.isAbsent() ? "absent" : toJson(value));
}

}  // namespace rt
