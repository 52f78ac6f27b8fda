#include "services/gs/social/IdMapper.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<AsyncOpIdMapper, AsyncOpManager, SystemServices, StateManager> CLASS{
    "com.vantor.gs.idmapper.AsyncOpIdMapper"};

constexpr const char* ERROR_NAMES[] = {"GameIdMismatchError", "IdentifierDoesNotExistError",
                                       "NetworkPropertyNotFoundError", "NetworkNotFoundError",
                                       "UserNotSociallyConnectedError"};
constexpr int NOT_CONNECTED = 5;

APIError errorOf(int code, const std::string& message = {}) {
    APIError error(code == NOT_CONNECTED ? "User must be socially connected" : message);
    error.name = ERROR_NAMES[code - 1];
    error.code = code;
    return error;
}

APIError mapErrorCode(const AsyncOpError& refusal) {
    const bool isKnown = refusal.code >= 1 && refusal.code <= std::ssize(ERROR_NAMES);
    return isKnown ? errorOf(refusal.code, refusal.msg) : AsyncOpHelper::mapErrorCode(refusal);
}

}  // namespace

// Without a social connection, the returned helper reports the failure and sends nothing.
AsyncOpHelper AsyncOpIdMapper::helperForThePlayer(Success success, Failure failure) {
    const AsyncOpHelper helper(_operations, success, failure, _system, mapErrorCode);
    if (!_state.isSocialConnected()) helper.callFailure(errorOf(NOT_CONNECTED));
    return helper;
}

void AsyncOpIdMapper::getIdentities(const std::vector<std::string>& ids, Success success, Failure failure) {
    AsyncOpHelper(_operations, success, failure, _system, mapErrorCode)
        .asyncOp("idmapper.get", Value::object({{"ids", rt::writeRecord(ids)}}));
}

void AsyncOpIdMapper::getIdentity(Success success, Failure failure) {
    const std::string id = _state.socialId();
    helperForThePlayer(success, failure)
        .asyncOp("idmapper.get", Value::object({{"ids", Value::array({id})}}),
                 [id](const Value& answer) { return answer[id]; });
}

void AsyncOpIdMapper::addMapping(std::string_view id, Success success, Failure failure) {
    helperForThePlayer(success, failure).asyncOp("idmapper.add", Value::object({{"to", id}}));
}

void AsyncOpIdMapper::deleteMapping(std::string_view id, Success success, Failure failure) {
    helperForThePlayer(success, failure).asyncOp("idmapper.del", Value::object({{"to", id}}));
}

}  // namespace game::gs
