#include "services/device/Helpshift.h"

#include "services/device/bridge/TryNative.h"

namespace game {

rt::Value help::SDKConfig::toObj() const {
    return rt::Value::object({{"enableFullPrivacy", enableFullPrivacy},
                              {"presentFullScreenOniPad", presentFullScreenOniPad},
                              {"showConversationInfoScreen", showConversationInfoScreen}});
}

help::HelpDeskUser::HelpDeskUser(std::string id, std::string email, std::string name)
    : _id(std::move(id)), _email(std::move(email)), _name(std::move(name)) {
    if (_id.empty() && _email.empty()) throw ArgumentError("Invalid params: Id and Email cannot be null");
}

void Helpshift::build() {
    NativeLibrary::build();
    tryNative([this] { _available = call("isAvailable").value.toBool(); });
}

Helpshift::Methods Helpshift::nativeMethods() {
    return {{"onHelpshiftEventReceived", told([this](const NativeArguments& given) {
                 sendText(given[0]["type"].text(), given[0]["message"]);
             })}};
}

void Helpshift::initSDK() {
    if (!_available) throw std::runtime_error("Helpshift is not available");
    _config = {};
    call("initSDK", {rt::Value::object()});
    _initialized = true;
}

void Helpshift::requireSDK() const {
    if (!_initialized) throw std::runtime_error("Helpshift is not initialized");
}

void Helpshift::callSDK(Text function, const NativeArguments& given) {
    requireSDK();
    call(function, given);
}

void Helpshift::editSDKConfig(const std::function<void(help::SDKConfig&)>& editCallback) {
    requireSDK();
    editCallback(_config);
    call("updateSDKConfig", {_config.toObj()});
}

void Helpshift::show(const help::HelpWindow& window) {
    if (window.type() == help::ConversationWindow::TYPE)
        return callSDK("showConversation", {window.getConfig()});
    callSDK("showFAQ", {window.type(), window.getConfig()});
}

void Helpshift::requestUnreadMessages(std::function<void(int)> onResponse) {
    callSDK("requestUnreadMessages", {rt::make<NativeCallback>([onResponse](const NativeArguments& given) {
                onResponse(given[0].toInt());
            })});
}

void Helpshift::requestActiveConversationCheck(std::function<void(bool)> onResponse) {
    callSDK("requestActiveConversationCheck",
            {rt::make<NativeCallback>(
                [onResponse](const NativeArguments& given) { onResponse(given[0] == 1); })});
}

}  // namespace game
