#pragma once
#include "data/Value.h"

#include <list>

namespace rt {

// A list of values that grows and shrinks at both ends in constant time. A missing element is read as an
// absent value. The list is a range, so std::ranges visits, filters and maps it.
class LinkedList {
public:
    LinkedList() = default;
    explicit LinkedList(int count) : _values(count > 0 ? count : 0) {}
    LinkedList(std::initializer_list<Value> values) : _values(values) {}

    int length() const { return int(_values.size()); }
    auto begin() const { return _values.begin(); }
    auto end() const { return _values.end(); }
    Value elementAt(int index) const;
    int indexOf(const Value&, int fromIndex = 0) const;  // 1 equals "1"; returns -1 if not found
    int lastIndexOf(const Value&, int fromIndex = END) const;

    void push(Value value) { _values.push_back(std::move(value)); }
    void unshift(Value value) { _values.push_front(std::move(value)); }
    Value pop();
    Value shift();

    LinkedList slice(int startIndex = 0, int endIndex = END) const;
    LinkedList concat(const LinkedList&) const;
    LinkedList splice(int startIndex, int deleteCount, LinkedList items = {});  // returns what it removed
    void reverse() { _values.reverse(); }
    void sort(auto isBefore) { _values.sort(isBefore); }  // stable

    std::string join(std::string_view separator = ",") const;
    std::string objsToString() const;  // "[popupId=p1, currentLevel=4], [popupId=p2, currentLevel=4]"

private:
    static constexpr int END = 0x7fffffff;
    std::list<Value>::const_iterator nodeAt(std::int64_t index) const;  // clamped to the list's ends

    std::list<Value> _values;
};

}  // namespace rt
