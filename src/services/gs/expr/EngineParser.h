#pragma once
#include "runtime/core/Object.h"
#include "services/gs/expr/Program.h"

namespace game::gs {

class EngineParser : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.expr.Parser";

    static Program parse(std::string_view source);  // throws an ExpressionError
};
using Parser = EngineParser;

}  // namespace game::gs
