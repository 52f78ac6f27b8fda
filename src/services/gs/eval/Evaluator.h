// The conditions that the server attaches to campaigns
//
//     state.unlockedLevelId >= 10 && promosSeen.total.g1 != 1        $1for each (list, +, {value})$1 == 6
//
// This is not the language of expr/. A condition is evaluated by rewriting its text. First each for-each form
// (from $1 to $1) is replaced by its value, written as text, then each [sub-condition], then each (group),
// until one token is left. An operator needs exactly one space on each side, otherwise it is read as part of
// a name.
//
// The words true, false and null are texts. So `flag == true` compares a boolean with a text, and is always
// false. Write `[flag] == true`: the brackets turn the flag into a text, too.
#pragma once
#include "data/Value.h"

namespace game::gs::eval {

class DefaultEvaluator {
public:
    DefaultEvaluator(std::string expression, rt::Value data)
        : _expression(std::move(expression)), _data(std::move(data)) {}

    bool evaluateBoolean() const;  // false if the evaluation fails, which is logged

private:
    std::string _expression;
    rt::Value _data;
};
using Evaluator = DefaultEvaluator;

}  // namespace game::gs::eval
