#include "data/Value.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <random>
#include <vector>

namespace rt {

static_assert(sizeof(Value) == 16);

static const Value ABSENT{};

// A hash with a random seed for each run. Documents may come from strangers, who could otherwise send
// thousands of keys that collide, and slow every search down.
static std::uint64_t placeOf(std::string_view key) {
    static const std::array<std::uint64_t, 2> DRAWN = [] {
        std::random_device chance;
        const auto draw = [&] { return std::uint64_t(chance()) << 32 | chance() | 1; };
        return std::array{draw(), draw()};
    }();
    std::uint64_t place = DRAWN[0] + key.size();
    do {
        std::uint64_t letters = 0;
        const std::size_t count = key.copy(reinterpret_cast<char*>(&letters), sizeof letters);
        const auto product = static_cast<unsigned __int128>(place ^ letters) * DRAWN[1];
        place = std::uint64_t(product) ^ std::uint64_t(product >> 64);
        key.remove_prefix(count);
    } while (!key.empty());
    return place;
}

struct Value::TextBox : Box {
    std::string text;
};

struct Value::ArrayBox : Box {
    std::vector<Value> elements;
};

// Members stay in document order. Small objects are searched from the front; larger ones keep an open
// hash table of positions beside them.
struct Value::ObjectBox : Box {
    static constexpr std::size_t LARGEST_WITHOUT_INDEX = 12;
    static constexpr std::size_t NOWHERE = std::size_t(-1);

    std::vector<Member> members;
    std::vector<std::uint32_t> index;  // position + 1; 0 is a free slot

    std::size_t find(std::string_view key) const {
        if (!index.empty()) return std::size_t(index[slotOf(key)]) - 1;
        for (std::size_t i = 0; i < members.size(); ++i)
            if (members[i].key == key) return i;
        return NOWHERE;
    }

    Value& findOrAppend(std::string_view key) {
        if (const std::size_t found = find(key); found != NOWHERE) return members[found].value;
        members.push_back({std::string(key), {}});
        if (index.size() < members.size() * 2)
            rebuildIndex();
        else
            index[slotOf(members.back().key)] = std::uint32_t(members.size());
        return members.back().value;
    }

    void erase(std::size_t position) {
        members.erase(members.begin() + std::ptrdiff_t(position));
        rebuildIndex();
    }

    std::size_t slotOf(std::string_view key) const {
        const std::size_t mask = index.size() - 1;
        std::size_t slot = placeOf(key) & mask;
        while (index[slot] && members[index[slot] - 1].key != key) slot = (slot + 1) & mask;
        return slot;
    }

    void rebuildIndex() {
        index.clear();
        if (members.size() <= LARGEST_WITHOUT_INDEX) return;
        index.resize(std::bit_ceil(members.size() * 2 + 1));
        for (std::size_t i = 0; i < members.size(); ++i) index[slotOf(members[i].key)] = std::uint32_t(i + 1);
    }
};

// A double without a fraction is kept as an integer, as it would be after the document is saved and loaded.
Value::Value(double number) {
    if (std::abs(number) <= 0x1p53 && number == std::trunc(number)) {
        hold(Kind::Int, std::int64_t(number));
        return;
    }
    _data.kind = Kind::Double;
    _data.real = number;
}

Value::Value(std::string_view text) {
    if (text.size() > SHORT_TEXT) {
        holdBox(Kind::Text, new TextBox{{}, std::string(text)});
        return;
    }
    text.copy(reinterpret_cast<char*>(&_data), text.size());
    _data.length = std::uint8_t(text.size());
    _data.kind = Kind::Text;
}

Value Value::array(std::initializer_list<Value> elements) {
    Value result;
    result.holdBox(Kind::Array, new ArrayBox{{}, elements});
    return result;
}

Value Value::object(std::initializer_list<Member> members) {
    Value result;
    result.holdBox(Kind::Object, new ObjectBox);
    for (const auto& [key, value] : members) result.set(key, value);
    return result;
}

void Value::holdBox(Kind kind, Box* box) {
    _data.box = box;
    _data.length = BOXED;
    _data.kind = kind;
}

void Value::destroyBox() {
    switch (kind()) {
    case Kind::Text: delete static_cast<TextBox*>(_data.box); break;
    case Kind::Array: delete static_cast<ArrayBox*>(_data.box); break;
    default: delete static_cast<ObjectBox*>(_data.box); break;
    }
}

std::string_view Value::text() const {
    if (!isText()) return "";
    if (isBoxed()) return static_cast<const TextBox*>(_data.box)->text;
    return {reinterpret_cast<const char*>(&_data), _data.length};
}

std::size_t Value::size() const {
    return isArray() ? elements().size() : members().size();
}

std::span<const Value> Value::elements() const& {
    if (!isArray()) return {};
    return static_cast<const ArrayBox*>(_data.box)->elements;
}

std::span<const Value::Member> Value::members() const& {
    if (!isObject()) return {};
    return static_cast<const ObjectBox*>(_data.box)->members;
}

const Value& Value::operator[](std::string_view key) const {
    if (!isObject()) return ABSENT;
    const auto& object = *static_cast<const ObjectBox*>(_data.box);
    const std::size_t position = object.find(key);
    return position == ObjectBox::NOWHERE ? ABSENT : object.members[position].value;
}

const Value& Value::element(std::size_t index) const {
    return index < elements().size() ? elements()[index] : ABSENT;
}

const Value& Value::at(Path path) const {
    const Value* value = this;
    for (std::string_view key : path) value = &(*value)[key];
    return *value;
}

template <class Contents, class Box> static Contents& unshare(Box*& box) {
    if (box->holders > 1) {
        auto* copy = new Contents(*static_cast<Contents*>(box));
        copy->holders = 1;
        --box->holders;
        box = copy;
    }
    return *static_cast<Contents*>(box);
}

Value::ArrayBox& Value::ownArray() {
    if (!isArray()) *this = array();
    return unshare<ArrayBox>(_data.box);
}

Value::ObjectBox& Value::ownObject() {
    if (!isObject()) *this = object();
    return unshare<ObjectBox>(_data.box);
}

Value& Value::set(std::string_view key, Value value) {
    return set(Path(&key, 1), std::move(value));
}

Value& Value::set(Path path, Value value) {
    if (value.isAbsent() && !path.empty()) {
        remove(path);
        return *this;
    }
    Value* place = this;
    for (std::string_view key : path) place = &place->ownObject().findOrAppend(key);
    *place = std::move(value);
    return *this;
}

Value& Value::add(Value value) {
    ownArray().elements.push_back(std::move(value));
    return *this;
}

Value& Value::setElement(std::size_t index, Value value) {
    auto& elements = ownArray().elements;
    if (index >= elements.size()) elements.resize(index + 1, nullptr);
    elements[index] = std::move(value);
    return *this;
}

bool Value::remove(std::string_view key) {
    return remove(Path(&key, 1));
}

bool Value::remove(Path path) {
    if (path.empty() || at(path).isAbsent()) return false;
    Value* parent = this;
    for (std::string_view key : path.first(path.size() - 1)) parent = &parent->ownObject().findOrAppend(key);
    ObjectBox& object = parent->ownObject();
    object.erase(object.find(path.back()));
    return true;
}

bool Value::removeElement(std::size_t index) {
    if (index >= elements().size()) return false;
    auto& elements = ownArray().elements;
    elements.erase(elements.begin() + std::ptrdiff_t(index));
    return true;
}

void Value::truncate(std::size_t length) {
    if (length < elements().size()) ownArray().elements.resize(length);
}

bool Value::operator==(const Value& other) const {
    if (kind() != other.kind()) return isNumber() && other.isNumber() && toDouble() == other.toDouble();
    if (isBoxed() && other.isBoxed() && _data.box == other._data.box) return true;
    const auto otherHas = [&](const Member& member) { return member.value == other[member.key]; };
    switch (kind()) {
    case Kind::Double: return _data.real == other._data.real;
    case Kind::Text: return text() == other.text();
    case Kind::Array: return std::ranges::equal(elements(), other.elements());
    case Kind::Object: return size() == other.size() && std::ranges::all_of(members(), otherHas);
    default: return _data.integer == other._data.integer;
    }
}

}  // namespace rt
