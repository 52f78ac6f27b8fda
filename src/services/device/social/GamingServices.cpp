#include "services/device/social/GamingServices.h"

#include "data/StringUtil.h"
#include "data/formats/Json.h"

namespace game {

using rt::Value;

LocalNotification::LocalNotification(std::string title, std::string body, std::string mediaUri,
                                     double seconds, const Value& payload)
    : title(std::move(title)), body(std::move(body)), mediaUri(std::move(mediaUri)),
      timeInterval(std::uint32_t(Value(seconds).toInt64())) {
    if (!payload.isNothing()) this->payload = rt::toJson(payload);
}

Value LocalNotification::validate() const {
    Value errors;
    const auto checkLength = [&](const char* field, const std::string& text, int least, int most) {
        const auto letters = std::ranges::count_if(text, [](char byte) { return (byte & 0xc0) != 0x80; });
        if (letters < least || letters > most)
            errors.add(rt::StringUtil::replace("Invalid %v0 length. Current: %v1. Valid: [%v2, %v3]", field,
                                               letters, least, most));
    };
    if (title.empty()) errors.add("Missing title");
    checkLength("title", title, 1, 30);
    if (body.empty()) errors.add("Missing body");
    checkLength("body", body, 10, 180);
    if (mediaUri.empty()) errors.add("Missing mediaUri");
    if (timeInterval == 0 || timeInterval > MAX_SECONDS_ALLOWED)
        errors.add("Wrong timeInterval value: " + std::to_string(timeInterval));
    if (payload) checkLength("payload", *payload, 0, 1000);
    return Value::object().set("errors", errors);
}

Value LocalNotification::obj() const {
    Value record = Value::object(
        {{"title", title}, {"body", body}, {"mediaUri", mediaUri}, {"timeInterval", timeInterval}});
    return payload ? record.set("payload", *payload) : record;
}

Value GamingService::call(Text function, const NativeArguments& given) const {
    return _bridge ? _bridge->call(function, given).value : Value();
}

void GamingService::ask(Text function, Callback callback, const Value& subject) const {
    if (!_bridge) {
        if (callback) callback(Value::object());
        return;
    }
    // The callback runs only once, whatever the native side does, because a response may grant goods.
    const auto answer = [callback](const NativeArguments& given) mutable {
        if (const Callback owed = std::exchange(callback, nullptr)) owed(given[0]);
    };
    const NativeArguments given{callback ? Native(rt::make<NativeCallback>(answer)) : Native()};
    call(function, subject.isAbsent() ? given : given.after(subject));
}

Value CloudGames::openingNotificationPayload() const {
    const Value json = call("gg_cg_getOpeningNotificationPayload");
    return json.text().empty() ? Value() : rt::parseJson(json.text(), "the notification's payload");
}

void CloudGames::scheduleLocalNotification(const LocalNotification& notification, Callback callback) const {
    const Value errors = _bridge ? notification.validate()["errors"] : Value();
    if (errors.empty()) return ask("gg_cg_scheduleLocalNotification", callback, notification.obj());
    const Value error =
        Value::object({{"type", "INVALID_LOCAL_NOTIFICATION"}, {"source", "NEX"}, {"errors", errors}});
    if (callback) callback(Value::object({{"error", error}}));
}

}  // namespace game
