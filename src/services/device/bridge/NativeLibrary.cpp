#include "services/device/bridge/NativeLibrary.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/ServicesManager.h"
#include "services/analytics/Logging.h"

#include <pugixml.hpp>

namespace game {
namespace {

std::string messageOf(const rt::Value& record, std::string_view source) {
    const rt::Value& cause = record["error"]["cause"];
    std::string message = source.empty() ? "" : std::string(source) + " - ";
    message += record["message"].toString();
    if (const std::string inner = record["error"]["message"].toString(); !inner.empty())
        message += " - " + inner;
    if (cause.toBool()) message += " - " + (cause.isText() ? cause : cause["message"]).toString();
    return message;
}

std::string linesOf(const rt::Value& error) {
    std::string lines;
    for (const rt::Value& line : error["stacktrace"].elements()) lines += line.toString() + "\n";
    if (!lines.empty()) lines.pop_back();
    return lines;
}

std::string stackOf(const rt::Value& error) {
    const rt::Value& cause = error["cause"];
    if (!cause.toBool()) return linesOf(error);
    return linesOf(error) + (cause.isText() ? cause : cause["message"]).toString() + "\n" + linesOf(cause);
}

}  // namespace

NativeError::NativeError(const rt::Value& record, std::string_view source)
    : runtime_error(messageOf(record, source)), nativeData(record), stackTrace(stackOf(record["error"])) {}

std::optional<NativeError> NEXLogEvent::error() const {
    return log.has("error") ? std::optional(NativeError(log)) : std::nullopt;
}

std::optional<NEXInfo> NEXInfo::read(std::string_view id) {
    const std::optional<std::string> folder = ExtensionContext::getExtensionDirectory(id);
    const auto text =
        folder ? rt::runtime().package().read(*folder + "/META-INF/NEX/extension.xml") : std::nullopt;
    pugi::xml_document document;
    if (!text || !document.load_string(text->c_str())) {
        Logging::trace("Couldn't obtain NEXInfo for ", id);
        return std::nullopt;
    }
    const pugi::xml_node root = document.document_element();
    return NEXInfo{std::string(id), root.child_value("versionNumber"), root.child_value("description")};
}

NativeEvents& NativeEvents::instance() {
    return Singleton::service<NativeEvents>();
}

const std::optional<NEXInfo>& NativeEvents::getNEXInfo() {
    if (!_info) _info = NEXInfo::read("com.ordwin.nex");
    return _info;
}

void NativeLibrary::build() {
    _helpers = {{"onLogReceived", told([this](const NativeArguments& given) { send(LOGGING, {given[0]}); })},
                {"reportUncaughtException",
                 told([this](const NativeArguments& given) { reportUncaughtException(given[0]); })}};
    ExtensionBinding::build();
}

Native NativeLibrary::call(std::string_view functionName, const NativeArguments& given) const {
    Native answer = callDirectly(functionName, given);
    if (answer.value["status"] == FAILURE) throw NativeError(answer.value["error"]);
    const rt::Value result = answer.value["result"];
    answer.value = result.toBool() ? result : rt::Value();
    return answer;
}

const std::optional<NEXInfo>& NativeLibrary::getNEXInfo() {
    if (!_info) _info = NEXInfo::read(extensionId());
    return _info;
}

// The native side passes the method's name first, and then each argument of the method.
Native NativeLibrary::invoke(std::string_view method, const NativeArguments& given) {
    if (method != "tk3MethodHandler")
        throw ArgumentError("The bridge has no public method " + std::string(method));
    return tk3MethodHandler(given.text(0), given.withoutFirst());
}

Native NativeLibrary::tk3MethodHandler(std::string_view methodName, const NativeArguments& given) {
    try {
        if (_helpers.contains(methodName)) return callIn(_helpers, methodName, given);
    } catch (const std::runtime_error&) {
        // The helper failed. Try the subclass's method of the same name.
    }
    return callIn(_ownersMethods, methodName, given);
}

void NativeLibrary::onOtherStatus(const StatusEvent& status) {
    if (status.level != NativeEvents::ResourcesRemappedEvent.name.text())
        return context_statusEventHandler(status);
    NativeEvents::instance().send(NativeEvents::ResourcesRemappedEvent);
}

// The error is thrown later, so that it never unwinds the native caller.
void NativeLibrary::reportUncaughtException(const rt::Value& record) {
    afterMs(1, [record] {
        const NativeError error(record["log"], record["source"].text());
        NativeEvents& events = NativeEvents::instance();
        if (!events.hasListener(NativeEvents::NEXUncaughtErrorEvent.name)) throw error;
        events.send(NativeEvents::NEXUncaughtErrorEvent, error);
    });
}

}  // namespace game
