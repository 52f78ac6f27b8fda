#include "services/gs/contests/ContestClient.h"

#include "services/gs/core/Logger.h"
#include "services/gs/expr/ExpressionEvaluator.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.contests");

void ContestClient::build() {
    EventDispatcher::build();
    on(_configuration, rt::CHANGE, [this] { _configChanged = true; });
}

APIError ContestClient::errorAmong(std::span<const NamedError> byCode, const AsyncOpError& refusal) {
    if (std::size_t(refusal.code) >= byCode.size()) return AsyncOpHelper::mapErrorCode(refusal);
    APIError error{std::string(byCode[std::size_t(refusal.code)].message)};
    error.name = byCode[std::size_t(refusal.code)].name;
    error.code = refusal.code;
    return error;
}

std::string ContestClient::currentUserId() const {
    return _state.socialId().empty() ? _backend.clientId() : _state.socialId();
}

// Calls that come during a request share its response.
void ContestClient::fetchList(const AsyncOpHelper& helper, const std::string& operation, const char* member) {
    const rt::Milliseconds age = _system.epochMilliseconds() - _lastConfigRefresh;
    if (!_configChanged && age >= 0 && age < MIN_MILLIS_BETWEEN_CONFIG_REFRESH)
        return helper.callSuccess(Value::object({{member, _configs}}));
    _waiting.push_back(helper);
    if (_waiting.size() > 1) return;
    const auto succeed = guarded([this](const Value& answer) {
        for (const AsyncOpHelper& each : std::exchange(_waiting, {})) each.callSuccess(answer);
    });
    const auto fail = guarded([this](const APIError& error) {
        for (const AsyncOpHelper& each : std::exchange(_waiting, {})) each.callFailure(error);
    });
    AsyncOpHelper(_operations, succeed, fail, _system)
        .asyncOp(operation, Value::object(), [this, member](const Value& answer) {
            if (!answer[member].isObject()) throw APIError("That is no list");
            _configs = answer[member];
            _configChanged = false;
            _lastConfigRefresh = _system.epochMilliseconds();
            onListFetched();
            return answer;
        });
}

Value ContestClient::scoreOf(std::string_view kind, std::string_view id) const {
    const std::string_view expression = _configs[id]["clientExpr"].text();
    if (expression.empty()) return {};
    try {
        const Value score = ExpressionEvaluator(_parser.parse(expression)).evaluate(_state.userState());
        return score.isNothing() || (score.isNumber() && !std::isfinite(score.toDouble())) ? nullptr : score;
    } catch (const APIError& error) {
        LOG.error("Error calculating clientScore for %s %s", kind, id, error);
        return {};
    }
}

}  // namespace game::gs
