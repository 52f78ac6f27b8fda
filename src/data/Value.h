// A value of a document: 16 bytes, reference-counted, copied on write. All copies must stay in one thread.
//
// Reading never fails: what is not there is *absent*, and so is everything below it, which makes
// `level["limit"][0]["value"].toInt(25)` safe on any document. What is read by reference lasts until the next
// write. There are no writable references, so changing one copy never changes another.
#pragma once
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>

namespace rt {

class Value {
public:
    enum class Kind : std::uint8_t { Absent, Null, Bool, Int, Double, Text, Array, Object };
    struct Member;  // key, value
    using Path = std::span<const std::string_view>;
    using Keys = std::initializer_list<std::string_view>;

    Value() = default;
    Value(std::nullptr_t) { _data.kind = Kind::Null; }
    Value(std::same_as<bool> auto truth) { hold(Kind::Bool, truth); }
    template <std::integral I>
    requires(!std::same_as<I, bool>) Value(I number) { hold(Kind::Int, std::int64_t(number)); }
    Value(double number);
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    static Value array(std::initializer_list<Value> = {});    // Value::array({1, "two"})
    static Value object(std::initializer_list<Member> = {});  // Value::object({{"x", 1}, {"y", 2}})

    Value(const Value& other) : _data(other._data) {
        if (isBoxed()) ++_data.box->holders;
    }
    Value(Value&& other) noexcept : _data(std::exchange(other._data, {})) {}
    Value& operator=(Value other) noexcept {
        std::swap(_data, other._data);
        return *this;
    }
    ~Value() {
        if (isBoxed() && --_data.box->holders == 0) destroyBox();
    }

    Kind kind() const { return _data.kind; }
    bool isAbsent() const { return kind() == Kind::Absent; }
    bool isNull() const { return kind() == Kind::Null; }
    bool isNothing() const { return isAbsent() || isNull(); }
    bool isBool() const { return kind() == Kind::Bool; }
    bool isNumber() const { return kind() == Kind::Int || kind() == Kind::Double; }
    bool isText() const { return kind() == Kind::Text; }
    bool isArray() const { return kind() == Kind::Array; }
    bool isObject() const { return kind() == Kind::Object; }

    // Conversions, by the table in Conversions.cpp. Absent and null give `otherwise`.
    bool toBool(bool otherwise = false) const;
    int toInt(int otherwise = 0) const;
    std::int64_t toInt64(std::int64_t otherwise = 0) const;
    double toDouble(double otherwise = 0) const;
    float toFloat(float otherwise = 0) const { return float(toDouble(otherwise)); }
    std::string toString(std::string_view otherwise = {}) const;
    std::string_view text() const;  // without copying; empty unless this is a text

    // Copies share their contents until one of them is written.
    bool sharesWith(const Value& other) const {
        return isBoxed() && other.isBoxed() && _data.box == other._data.box;
    }

    std::size_t size() const;  // the number of elements or members, else 0
    bool empty() const { return size() == 0; }
    bool has(std::string_view key) const { return !(*this)[key].isAbsent(); }
    const Value& operator[](std::string_view key) const;
    const Value& operator[](std::integral auto index) const { return element(std::size_t(index)); }
    const Value& at(Path) const;
    const Value& at(Keys path) const { return at(Path(path)); }

    // `for (const auto& [key, value] : document.members())`, in document order. Not on a temporary: the loop
    // would outlive it.
    std::span<const Value> elements() const&;
    std::span<const Member> members() const&;
    void elements() && = delete;
    void members() && = delete;

    // Writing turns whatever is in the way into an object (set) or an array (add). Setting a member to an
    // absent value removes it.
    Value& set(std::string_view key, Value);
    Value& set(Path, Value);
    Value& set(Keys path, Value value) { return set(Path(path), std::move(value)); }
    Value& add(Value);
    Value& setElement(std::size_t index, Value);  // a gap before it is filled with null
    bool remove(std::string_view key);
    bool remove(Path);
    bool remove(Keys path) { return remove(Path(path)); }
    bool removeElement(std::size_t index);
    void truncate(std::size_t length);

    // Deep; the order of members does not count, and 1 equals 1.0.
    bool operator==(const Value&) const;

private:
    struct Box {
        std::uint32_t holders = 1;
    };
    struct TextBox;
    struct ArrayBox;
    struct ObjectBox;

    static constexpr std::uint8_t BOXED = 0xff;
    static constexpr std::size_t SHORT_TEXT = 14;

    // A short text lies across the union and `more`.
    struct Data {
        union {
            std::int64_t integer = 0;
            double real;
            Box* box;
        };
        char more[SHORT_TEXT - 8] = {};
        std::uint8_t length = 0;  // the length of a short text, or BOXED
        Kind kind = Kind::Absent;
    };

    bool isBoxed() const { return _data.length == BOXED; }
    void hold(Kind kind, std::int64_t integer) {
        _data.kind = kind;
        _data.integer = integer;
    }
    void holdBox(Kind, Box*);
    void destroyBox();
    const Value& element(std::size_t index) const;
    ArrayBox& ownArray();
    ObjectBox& ownObject();

    Data _data;
};

struct Value::Member {
    std::string key;
    Value value;
};

// The shortest text that reads back as the same number: "3", "0.1", "1e+21", "NaN".
std::string numberToText(double);
// Blank text gives 0, "0x1F" gives 31, and a text that is not a number gives NaN.
double textToNumber(std::string_view);

}  // namespace rt
