#pragma once
#include "services/gs/expr/Engine.h"

namespace game::gs {

// Runs one expression any number of times, with the device's clock. Errors are logged, and give null.
class ExpressionEvaluator {
public:
    explicit ExpressionEvaluator(std::string_view expression);
    explicit ExpressionEvaluator(Program);  // throws an ExpressionError if the program cannot be loaded

    rt::Value evaluate(const rt::Value& globalData, const rt::Value& localData = {}, bool strict = false);
    bool evaluateBoolean(const rt::Value& globalData, const rt::Value& localData = {}, bool strict = false);

private:
    Engine _engine;
};

}  // namespace game::gs
