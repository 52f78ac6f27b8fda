#include "services/gs/net/AsyncOpHelper.h"

#include "services/gs/core/Logger.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.async.AsyncOpHelper");

AsyncOpError::AsyncOpError(const Value& result)
    : code(result["error"].toDouble(-1) >= 0 ? result["error"].toInt() : -1),
      codeString(result["error"].isText() ? result["error"].toString() : std::to_string(code)),
      msg(result["message"].toString()), cls(result["cls"].toString()) {}

APIError AsyncOpHelper::mapErrorCode(const AsyncOpError& refusal) {
    APIError error("Unexpected Error #%s - %s - %s", refusal.codeString, refusal.cls, refusal.msg);
    error.code = refusal.code;
    return error;
}

AsyncOpHelper::AsyncOpHelper(AsyncOpManager& manager, Success success, Failure failure,
                             SystemServices& system, ErrorMapping mapping) {
    if (!success) throw APIError("Missing success callback");
    if (!failure) throw APIError("Missing failure callback");
    _call = std::make_shared<Call>(
        Call{manager, system, std::move(success), std::move(failure), std::move(mapping)});
}

void AsyncOpHelper::asyncOp(const std::string& op, Value params, Handler handler) const {
    if (_call->decided) return;
    _call->manager.asyncOp(op, std::move(params), [helper = *this, op, handler](const Value& answer) {
        helper.decide(op, answer, handler);
    });
}

void AsyncOpHelper::decide(const std::string& op, const Value& answer, const Handler& handler) const {
    const Value& result = answer["r"];
    if (answer.has("_error")) return callFailure(APIError(answer["_error"]["message"].toString()));
    if (!result.toBool()) return callSuccess();
    if (result.has("_error")) return callFailure(APIError(rt::DataUtils::toString(result["_error"])));
    if (result["error"].toDouble(-1) >= 0) return callFailure(_call->mapping(AsyncOpError(result)));
    try {
        const Value value = handler ? handler(result) : result;
        callSuccess(value.toBool() ? value : Value::object());
    } catch (const std::runtime_error& error) {
        LOG.error("Error during response parsing on %s", op, error);
        callFailure(APIError("Error during response parsing on %s", op));
    }
}

void AsyncOpHelper::callSuccess(Value data) const {
    if (!std::exchange(_call->decided, true))
        _call->system.setTimeout([call = _call, data] { call->success(data); }, 0);
}

void AsyncOpHelper::callFailure(APIError error) const {
    if (!std::exchange(_call->decided, true))
        _call->system.setTimeout([call = _call, error] { call->failure(error); }, 0);
}

}  // namespace game::gs
