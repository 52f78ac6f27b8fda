#include "services/gs/expr/ExpressionEvaluator.h"

#include "runtime/Runtime.h"
#include "services/gs/core/Logger.h"
#include "services/gs/expr/Coercions.h"
#include "services/gs/expr/EngineParser.h"

namespace game::gs {

static constexpr Logger LOG = getLogger("com.vantor.gs.expr.ExpressionEvaluator");

ExpressionEvaluator::ExpressionEvaluator(Program program) : _engine(rt::runtime().time()) {
    _engine.load(std::move(program));
}

ExpressionEvaluator::ExpressionEvaluator(std::string_view expression) : _engine(rt::runtime().time()) {
    try {
        _engine.load(EngineParser::parse(expression));
    } catch (const ExpressionError& error) {
        LOG.warn("Error during eval", error);
    }
}

rt::Value ExpressionEvaluator::evaluate(const rt::Value& globalData, const rt::Value& localData,
                                        bool strict) {
    try {
        return _engine.evaluate(globalData, localData, strict);
    } catch (const ExpressionError& error) {
        LOG.warn("Error during eval", error);
        return nullptr;
    }
}

bool ExpressionEvaluator::evaluateBoolean(const rt::Value& globalData, const rt::Value& localData,
                                          bool strict) {
    return Coercions::isTrueAsResult(evaluate(globalData, localData, strict));
}

}  // namespace game::gs
