#include "services/gs/social/Gifting.h"

#include "services/gs/core/APIError.h"

namespace game::gs {

using rt::Value;

static const Injectable<DefaultGifting, AsyncOpManager> CLASS{"com.vantor.gs.gifting.DefaultGifting"};

static Value about(const std::string& group, const std::string& request) {
    return Value::object({{"gid", group}, {"rid", request}});
}

static Value orNull(const Value& value) {
    return value.isAbsent() ? nullptr : value;
}

void DefaultGifting::request(Id group, const std::string& type, const Value& params, DoneWith callback) {
    _operations.asyncOp(
        "gift.request",
        Value::object({{"gid", group}, {"type", type}, {"p", params.isObject() ? params : Value::object()}}),
        [callback](const Value& answer) {
            const Value id = answer.has("_error") ? nullptr : orNull(answer["r"]["rid"]);
            if (callback) callback(!id.isNull(), id);
        });
}

void DefaultGifting::fulfill(Id group, Id request, Done callback) {
    _operations.asyncOp("gift.fulfill", about(group, request), [callback](const Value& answer) {
        if (callback) callback(!answer.has("_error") && answer["r"]["s"].toBool());
    });
}

void DefaultGifting::accept(Id group, Id request, DoneWith callback) {
    _operations.asyncOp("gift.accept", about(group, request), [callback](const Value& answer) {
        const bool done = !answer.has("_error") && answer["r"]["s"].toBool();
        if (callback) callback(done, done ? orNull(answer["r"]["a"]) : nullptr);
    });
}

void DefaultGifting::getItems(Id group, DoneWith callback) {
    if (!callback) throw APIError("Callback function for gift.list must not be null");
    _operations.asyncOp("gift.list", Value::object({{"gid", group}}), [callback](const Value& answer) {
        const bool done = !answer.has("_error") && !answer["r"].isNothing();
        callback(done, done ? orNull(answer["r"]["i"]) : nullptr);
    });
}

}  // namespace game::gs
