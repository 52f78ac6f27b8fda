#include "services/gs/eval/Evaluator.h"

#include "data/DataUtils.h"
#include "services/gs/core/Logger.h"
#include "services/gs/eval/Parsers.h"

namespace game::gs::eval {

static constexpr Logger LOG = getLogger("com.vantor.gs.eval.DefaultEvaluator");

bool DefaultEvaluator::evaluateBoolean() const {
    try {
        return BaseParser::convertToBoolean(
            ExpressionParser(_expression, rt::DataUtils::cloneData(_data)).parse());
    } catch (const rt::LoadError& error) {
        LOG.warn("Error during eval", error);
        return false;
    }
}

}  // namespace game::gs::eval
