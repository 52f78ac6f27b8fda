#include "services/device/social/NativeFacebook.h"

#include "data/Log.h"
#include "data/Record.h"
#include "data/StringUtil.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"

#include <charconv>

namespace game {
namespace {

using rt::Value;
using Text = std::string_view;

constexpr rt::Logger LOG = rt::getLogger("Facebook");
constexpr Text RESERVED = ";/?:@&=+$,#";
constexpr std::size_t LONGEST_LIST = 1000;  // a limit, because the index comes from outside

template <class Number> bool readWhole(Text text, Number& number, int base = 10) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return error == std::errc() && end == text.data() + text.size();
}

std::string percentDecoded(Text text, Text spared = {}) {
    std::string decoded;
    while (!text.empty()) {
        std::uint8_t byte = 0;
        const bool isEscape = text.size() >= 3 && text[0] == '%' && readWhole(text.substr(1, 2), byte, 16) &&
                              spared.find(char(byte)) == Text::npos;
        decoded += isEscape ? char(byte) : text[0];
        text.remove_prefix(isEscape ? 3 : 1);
    }
    return decoded;
}

// If the key is not an index, the list becomes an object.
Value withEntry(Value list, Text key, const Value& entry) {
    if (!list.isObject()) {
        if (std::size_t index = 0; readWhole(key, index) && index < LONGEST_LIST)
            return list.setElement(index, entry);
        const Value elements = std::exchange(list, Value::object());
        for (std::size_t index = 0; index < elements.size(); ++index)
            list.set(std::to_string(index), elements[index]);
    }
    return list.set(key, entry);
}

void readParameters(Text text, Value& result) {
    for (const Text piece : rt::StringUtil::split(text, '&')) {
        const auto halves = rt::StringUtil::split(piece, '=');
        if (halves.size() != 2) continue;
        const std::string key = percentDecoded(halves[0]), value = percentDecoded(halves[1]);
        const std::size_t bracket = key.find('[');
        const std::string name = key.substr(0, bracket);
        if (bracket == key.npos)
            result.set(name, value);
        else
            result.set(name,
                       withEntry(result[name],
                                 key.substr(bracket + 1, key.find_first_of("[]", bracket + 1) - bracket - 1),
                                 value));
    }
}

// The callback runs only once, whatever the native side does.
Native native(SocialCallback callback) {
    if (!callback) return {};
    return rt::make<NativeCallback>([call = callback.call](const NativeArguments& given) mutable {
        if (const auto owed = std::exchange(call, nullptr)) owed(given[0], given[1]);
    });
}

}  // namespace

Value responseFromUrl(Text encodedUrl) {
    const std::string url = percentDecoded(encodedUrl, RESERVED);
    const std::size_t query = url.find('?'), fragment = url.find('#', query == url.npos ? 0 : query);
    Value result = Value::object();
    if (query != url.npos) readParameters(Text(url).substr(0, fragment).substr(query + 1), result);
    if (fragment != url.npos) readParameters(Text(url).substr(fragment + 1), result);
    return result;
}

FacebookLib::Methods FacebookLib::nativeMethods() {
    return {
        {"onFBInitialized", told([this](const NativeArguments&) { send(SDK_READY); })},
        {"__responseFromUrl", [](const NativeArguments& given) { return responseFromUrl(given.text(0)); }}};
}

void FacebookLib::context_statusEventHandler(const StatusEvent& status) {
    if (status.level == SESSION.name.text()) send(SESSION, status.code);
}

rt::Ref<FacebookLib> NativeFacebook::openBridge() {
    LOG.debug("Initializing NativeFacebook");
    const auto bridge = rt::make<FacebookLib>();
    if (!bridge->contextAvailable()) throw std::runtime_error("NativeFacebook couldn't be initialized");
    return bridge;
}

void NativeFacebook::build() {
    Facebook::build();
    on(*_bridge, FacebookLib::SESSION,
       [this](const std::string& type) { send(SessionEvent::Type{rt::Name::of(type)}, {}); });
    on(*_bridge, FacebookLib::SDK_READY, [this] {
        _fbInitialized = true;
        checkReadiness();
    });
}

void NativeFacebook::init(Text givenId, const rt::Stage&) {
    if (const std::string nativeId = applicationId(); nativeId != givenId)
        LOG.debug("WARNING: Facebook appId mismatch: %s vs. %s", nativeId.c_str(),
                  std::string(givenId).c_str());
    _nexInitialized = true;
    checkReadiness();
}

void NativeFacebook::checkReadiness() {
    if (!_fbInitialized || !_nexInitialized) return;
    send(INITIALIZED);
    _watchingActivation.end();
    _watchingActivation.on(rt::runtime().stage(), rt::ACTIVATE, [this] {
        if (!_performingLogin) refreshCurrentAccessToken(guarded([this] { send(ACTIVATED); }));
    });
}

void NativeFacebook::refreshCurrentAccessToken(std::function<void()> callback) {
    call("refreshCurrentAccessToken", {callback ? native(callback) : Native()});
}

Facebook::Permissions NativeFacebook::listed(Text function) const {
    return rt::readRecord<Permissions>(call(function));
}

std::optional<rt::Milliseconds> NativeFacebook::expirationDate() const {
    const Value date = call("expirationDate");
    return date.isNumber() ? std::optional(date.toInt64()) : std::nullopt;
}

void NativeFacebook::login(const LoginRequest& wanted) {
    request({.url = Singleton::gameConfig().descriptor["socialProbeUrl"].toString(), .method = "HEAD"})
        .then([this, wanted](const rt::HttpResponse& probe) {
            if (probe.ok()) return loginNatively(wanted);
            LOG.debug("The network probe failed: %d %s", probe.status, probe.error.c_str());
            failLogin(CONNECTION_UNREACHABLE_MSG);
        });
}

// `login` has already returned, so its caller could not catch an exception. The login fails instead.
void NativeFacebook::loginNatively(const LoginRequest& wanted) {
    const std::function<void(const Value&)> answered =
        guarded([this](const Value& answer) { onLoginAnswer(answer); });
    NativeArguments given{native(answered)};
    if (!wanted.detail.isAbsent()) given = given.after(wanted.detail);
    _performingLogin = true;
    try {
        call(wanted.function, given.after(rt::writeRecord(wanted.permissions)));
    } catch (const NativeError& error) {
        _performingLogin = false;
        failLogin(error.what());
    }
}

void NativeFacebook::onLoginAnswer(const Value& answer) {
    _performingLogin = false;
    const SessionEvent::Type type{rt::Name::of(answer["eventType"].text())};
    type.name == SessionEvent::LOGIN_FAILED.name ? failLogin(answer["error"]) : send(type, {});
}

void NativeFacebook::failLogin(const Value& error) {
    send(SessionEvent::LOGIN_FAILED, {Value::object({{"error", error}})});
}

void NativeFacebook::showDialog(const Value& params, SocialCallback callback) {
    call("showDialog", {params["method"], params, native(std::move(callback))});
}

void NativeFacebook::graph(Text path, SocialCallback callback, const Value& params, Text method) {
    call("graph", {path, params, method, native(std::move(callback))});
}

}  // namespace game
