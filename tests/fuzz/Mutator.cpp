#include "fuzz/Mutator.h"

#include "data/formats/Json.h"

namespace fuzz {
namespace {

constexpr const char* ODD_VALUES[] = {
    "null",      "true",       "0",           "-1",         "1",    "2",     "255",
    "65536",     "0.5",        "1e-30",       "1e-6",       "1e9",  "1e30",  "1e300",
    "-1e300",    "2147483647", "-2147483648", "4294967296", "\"\"", "\"x\"", "\"NaN\"",
    "\"-1_99\"", "\"50%\"",    "\"#\"",       "[]",         "[0]",  "[[]]",  "[-1,1e30,0,0]",
    "{}",        "{\"\":0}",
};

constexpr char ODD_BYTES[] = {0, 1, 2, 9, 10, 12, 0x7f, '\x80', '\xff', '"', '\\', '[', '{'};

}  // namespace

Mutator::Mutator(const Reader& reader, std::uint64_t seed) : _form(reader.form), _random(seed) {
    for (const std::string& example : reader.examples()) keep(example);
    rt::require(!_examples.empty(), "a reader has no examples");
}

void Mutator::keep(const std::string& input) {
    if (_form == Form::Json) _documents.push_back(rt::parseJson(input));
    _examples.push_back(input);
}

std::string Mutator::next() {
    const int changes = 1 + _random.below(4);
    if (_form == Form::Json) {
        rt::Value document = _random.pick(_documents);
        for (int i = 0; i < changes; ++i) document = spoiled(document);
        return rt::toJson(document);
    }
    std::string bytes = _random.pick(_examples);
    for (int i = 0; i < changes; ++i) _form == Form::Xml ? spoilAttribute(bytes) : spoilBytes(bytes);
    return bytes;
}

void Mutator::spoilBytes(std::string& bytes) {
    constexpr int HEADER = 200;
    const int size = int(bytes.size());
    if (size == 0) return;
    const auto at = std::size_t(_random.below(_random.chance(0.3) ? std::min(size, HEADER) : size));
    const auto length = std::size_t(1 + _random.below(16));
    switch (_random.below(8)) {
    case 0: bytes.resize(at); break;
    case 1: bytes.erase(at, length); break;
    case 2: bytes.insert(at, bytes.substr(std::size_t(_random.below(size)), length * 4)); break;
    case 3: bytes.replace(at, length, length, _random.pick(ODD_BYTES)); break;
    case 4: bytes[at] = _random.pick(ODD_BYTES); break;
    case 5: bytes[at] = char(_random.below(256)); break;
    default: bytes[at] ^= char(1 << _random.below(8));
    }
}

void Mutator::spoilAttribute(std::string& xml) {
    const std::size_t equals = xml.find("=\"", std::size_t(_random.below(int(xml.size()))));
    if (equals == xml.npos) return;
    const std::size_t start = equals + 2;
    xml.replace(start, xml.find('"', start) - start, oddValue().toString());
}

rt::Value Mutator::oddValue() {
    return rt::parseJson(_random.pick(ODD_VALUES));
}

rt::Value Mutator::somePartOf(const rt::Value& value) {
    if (value.empty() || _random.chance(0.1)) return value;
    return somePartOf(value.isArray() ? _random.pick(value.elements()) : _random.pick(value.members()).value);
}

rt::Value Mutator::spoiled(const rt::Value& value) {
    if (value.empty() || _random.chance(0.04))
        return _random.chance(0.7) ? oddValue() : somePartOf(_random.pick(_documents));

    rt::Value changed = value;
    const auto index = std::size_t(_random.below(int(value.size())));
    const bool remove = _random.chance(0.05);
    if (value.isArray()) {
        if (remove) changed.removeElement(index);
        return remove ? changed : changed.setElement(index, spoiled(value[index]));
    }
    const auto& [key, member] = value.members()[index];
    if (_random.chance(0.03)) return changed.set(oddValue().toString(), member);
    return changed.set(key, remove ? rt::Value() : spoiled(member));
}

}  // namespace fuzz
