// Helpers for documents, beyond what Value itself can do.
#pragma once
#include "data/Value.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <vector>

namespace rt::ObjectUtil {

bool isEmptyObject(const Value&);
bool isNullValuesObject(const Value&);

bool looselyEqual(const Value&, const Value&);  // like ==, but 1 equals "1", and null equals absent
bool equalObject(const Value&, const Value&);   // like looselyEqual, but null, false, 0 and "" are equal

std::vector<Value> objectToArray(const Value&);  // without members that are null, false, 0 or ""
std::vector<std::string> objectKeyToArray(const Value&);
std::vector<Value> concatObjectsToArray(std::initializer_list<Value>);
Value concatObjectsToObject(std::initializer_list<Value>);  // if a name occurs twice, the later member stays
Value objectValuesFromPropertyNames(const Value&);
Value sortedByKey(const Value&);  // capitals before small letters; nested objects stay as they are

bool validJSON(std::string_view);

// For debugging: names a function on the call stack, such as "game::User::setup()". Index 2 is the caller of
// getCallee, 3 is the caller's caller. Inlined functions are not counted.
std::optional<std::string> getCallee(int callStackIndex = 3);

// The distinct elements of both lists, each read from its end: [a, b, c] and [c, d] give [c, b, a, d].
template <class T>
std::vector<T> concatArrayWithoutDuplicate(const std::vector<T>& first, const std::vector<T>& second) {
    std::vector<T> distinct;
    for (const std::vector<T>* list : {&first, &second})
        for (const T& element : *list | std::views::reverse)
            if (std::ranges::find(distinct, element) == distinct.end()) distinct.push_back(element);
    return distinct;
}

}  // namespace rt::ObjectUtil
