#pragma once
#include "services/gs/net/AsyncOpManager.h"

namespace game::gs {

using Success = std::function<void(const rt::Value&)>;
using Failure = std::function<void(const APIError&)>;

// The server's refusal of an operation.
struct AsyncOpError {
    explicit AsyncOpError(const rt::Value& result);

    int code = -1;
    std::string codeString, msg, cls;
};

// Ends one operation with exactly one call of `success` or `failure`, on a later turn of the main loop.
// Copies of the helper share that call.
class AsyncOpHelper {
public:
    using Handler = std::function<rt::Value(const rt::Value& result)>;  // `success` gets what it returns
    using ErrorMapping = std::function<APIError(const AsyncOpError&)>;

    static APIError mapErrorCode(const AsyncOpError&);

    // Throws an APIError if a callback is missing.
    AsyncOpHelper(AsyncOpManager&, Success, Failure, SystemServices&, ErrorMapping = mapErrorCode);

    void asyncOp(const std::string& op, rt::Value params = {}, Handler = {}) const;
    void callSuccess(rt::Value = rt::Value::object()) const;
    void callFailure(APIError) const;

private:
    struct Call {
        AsyncOpManager& manager;
        SystemServices& system;
        Success success;
        Failure failure;
        ErrorMapping mapping;
        bool decided = false;
    };

    void decide(const std::string& op, const rt::Value& answer, const Handler&) const;

    std::shared_ptr<Call> _call;
};

}  // namespace game::gs
