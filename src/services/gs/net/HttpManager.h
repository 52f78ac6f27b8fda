#pragma once
#include "services/gs/Debug.h"
#include "services/gs/core/Environment.h"

namespace game::gs {

struct BasicHttpResponse {
    int code = 0;
    std::string body;
    rt::Value headers;  // keys in lower case
};

struct HttpError {
    enum class Kind { General, IOHttpError, SecurityHttpError };

    std::string message;
    int code = 0;  // the status, if there was a response
    Kind kind = Kind::General;
    std::string eventText;  // the platform's own message; empty for Kind::General
    std::string body;       // the response's body, if its status was neither 200 nor 201
};

// True if a text is safe in a header. Check every text that comes from outside.
bool isHeaderText(std::string_view);

struct SimpleHttpRequest {
    void onSuccess(const BasicHttpResponse&) const;
    void onError(const HttpError&) const;
    void onHttpStatus(int status) const;

    std::string url;
    rt::Value body;      // a text, or an object to be sent as a form
    std::string method;  // if empty: POST if there is a body, otherwise GET
    std::string contentType = "application/json";
    rt::Value headers;
    std::int64_t timeout = 0;  // ms; 0 means the descriptor's limit

    std::function<void(const BasicHttpResponse&)> successCallback;  // for 200 and 201
    std::function<void(const HttpError&)> errorCallback;
    std::function<void(int status)> httpStatusCallback;
};

// Sends requests to addresses other than the backend's. Exactly one of `successCallback` and
// `errorCallback` is called, on a later turn of the main loop.
class DefaultHttpManager : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.http.HttpManager";
    static constexpr std::size_t LARGEST_REPLY = 4 << 20;  // a longer response is an error

    DefaultHttpManager(Environment&, Debug&);

    void load(SimpleHttpRequest);  // throws an APIError for an unknown method

private:
    Debug& _debug;
    std::int64_t _defaultTimeout = 10'000;
};
using HttpManager = DefaultHttpManager;

}  // namespace game::gs
