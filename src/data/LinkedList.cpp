#include "data/LinkedList.h"

#include "data/Errors.h"
#include "data/ObjectUtil.h"

#include <algorithm>

namespace rt {

std::list<Value>::const_iterator LinkedList::nodeAt(std::int64_t index) const {
    index = std::clamp<std::int64_t>(index, 0, length());
    return index < length() / 2 ? std::next(begin(), index) : std::prev(end(), length() - index);
}

Value LinkedList::elementAt(int index) const {
    require(index >= 0, "A list was asked for a negative index");
    return index < length() ? *nodeAt(index) : Value();
}

int LinkedList::indexOf(const Value& wanted, int fromIndex) const {
    const auto isWanted = [&](const Value& value) { return ObjectUtil::looselyEqual(value, wanted); };
    const auto found = std::find_if(nodeAt(fromIndex), end(), isWanted);
    return found == end() ? -1 : int(std::distance(begin(), found));
}

int LinkedList::lastIndexOf(const Value& wanted, int fromIndex) const {
    const auto isWanted = [&](const Value& value) { return ObjectUtil::looselyEqual(value, wanted); };
    const auto found = std::find_if(std::reverse_iterator(nodeAt(fromIndex + 1LL)), _values.rend(), isWanted);
    return int(std::distance(found, _values.rend())) - 1;
}

Value LinkedList::pop() {
    return splice(length() - 1, 1).elementAt(0);
}

Value LinkedList::shift() {
    return splice(0, 1).elementAt(0);
}

LinkedList LinkedList::slice(int startIndex, int endIndex) const {
    LinkedList part;
    if (startIndex < endIndex) part._values.assign(nodeAt(startIndex), nodeAt(endIndex));
    return part;
}

LinkedList LinkedList::concat(const LinkedList& other) const {
    LinkedList both = *this;
    both.splice(END, 0, other);
    return both;
}

LinkedList LinkedList::splice(int startIndex, int deleteCount, LinkedList items) {
    const std::int64_t first = std::max(startIndex, 0);
    const auto behind = nodeAt(first + std::max(deleteCount, 0));
    LinkedList removed;
    removed._values.splice(removed.end(), _values, nodeAt(first), behind);
    _values.splice(behind, items._values);
    return removed;
}

std::string LinkedList::join(std::string_view separator) const {
    std::string text;
    for (auto node = begin(); node != end(); ++node) {
        if (node != begin()) text += separator;
        text += node->toString(node->isAbsent() ? "undefined" : "null");
    }
    return text;
}

std::string LinkedList::objsToString() const {
    LinkedList records;
    for (const Value& record : _values) {
        LinkedList fields;
        for (const auto& [name, value] : record.members()) fields.push(name + "=" + value.toString("null"));
        records.push(std::string("[").append(fields.join(", ")).append("]"));
    }
    return records.join(", ");
}

}  // namespace rt
