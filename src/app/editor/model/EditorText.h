// How the editor reads what a designer types, and the lists that it offers.
#pragma once

#include "data/Value.h"

#include <map>
#include <vector>

namespace game {

struct LevelDef;

namespace EditorText {

inline int wholeNumber(std::string_view text) {  // 0 if the text is no number
    return rt::Value(text).toInt();
}
rt::Value leadingNumber(std::string_view);  // 12 of "12 pears"; null without digits
rt::Value parse(std::string_view);          // absent if empty; else a number, else JSON, else the text
std::string show(const rt::Value&);         // a text as it is, absent as "", all else as JSON

// Returns those levels of a list such as "1, 4-6, 12" that exist, in the list's order.
std::vector<int> levelsIn(std::string_view ranges, const std::map<int, LevelDef>& levels);

std::vector<std::string> textsOf(const rt::Value& list);
std::vector<std::string> keysOf(const rt::Value& record);
std::vector<std::string> sortedIgnoringCase(std::vector<std::string>);

}  // namespace EditorText
}  // namespace game
