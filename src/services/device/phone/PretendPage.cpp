// The web page around the game. It runs no scripts. On a real page, the game calls the social network through
// a script that it adds to the page; here, this class answers those calls.
#include "services/device/HostPage.h"
#include "services/device/PlatformUtil.h"
#include "services/device/phone/SocialAccount.h"

namespace game {
namespace {

using rt::Value;
using namespace SocialAccount;

constexpr std::string_view CALL = "__doFBCall", ANSWER = "jsCallback";

class PretendPage : public HostPage {
    void allowDomain(Text) override {}
    void addCallback(Text name, Function function) override {
        _callbacks[std::string(name)] = std::move(function);
    }

    Value call(Text function, const Value& arguments) override {
        if (auto& calls = Phone::script().calls) (*calls)[std::string(function)].push_back(arguments);
        if (function == "eval") _knowsTheCall |= arguments[0].text().find(CALL) != Text::npos;
        if (function == CALL && _knowsTheCall) perform(arguments[0].text(), arguments[1], arguments[2]);
        return {};
    }

    void perform(Text method, const Value& params, const Value& callbackId) {
        if (method == "getLoginStatus") return answer(callbackId, status());
        if (method == "login") return login(params[0], callbackId, [this](bool) { return status(); });
        if (method == "api")
            return answer(callbackId, graph(session(), pathOf(params[0]), params[2], params[1].text()));
        if (method == "ui") return showDialog(params[0], callbackId);
        if (method == "logout") keep({});
        answer(callbackId, status());
    }

    // Returns "me" for "/v2.8/me".
    static Text pathOf(const Value& address) {
        const Text path = address.text();
        return path.substr(std::min(path.size(), path.find_first_not_of('/', path.find('/', 1))));
    }

    Value status() const {
        if (!isValid(session())) return Value::object({{"status", "unknown"}});
        return Value::object({{"status", "connected"}})
            .set("authResponse", Value::object({{"userID", id()}}));
    }

    void login(const Value& permissions, const Value& callbackId, std::function<Value(bool agreed)> told) {
        Phone::instance().ask(loginSheet(session(), permissions), guarded([=, this](const Answer& given) {
                                  const Outcome outcome = outcomeOf(given, session(), permissions);
                                  if (isValid(outcome.session)) keep(outcome.session);
                                  answer(callbackId, told(outcome.agreed));
                              }));
    }

    void showDialog(const Value& params, const Value& callbackId) {
        if (params["method"] == "oauth") {
            return login(listOf(params["scope"]), callbackId, [](bool agreed) {
                return agreed ? Value::object() : failure("The permission was refused");
            });
        }
        const bool isRequest = params["method"] == "apprequests";
        Phone::instance().ask(dialog(params, isRequest), guarded([=, this](const Answer& given) {
                                  answer(callbackId,
                                         given.choice == "send" ? sent(params, isRequest) : Value::object());
                              }));
    }

    void answer(const Value& callbackId, const Value& response) {
        afterMs(0, [this, arguments = Value::array({callbackId, response})] {
            if (const auto& callback = _callbacks[std::string(ANSWER)]) callback(arguments);
        });
    }

    static Value session() { return Phone::kept(KEPT_AS)["session"]; }
    static void keep(const Value& session) {
        Phone::keep(KEPT_AS, Phone::kept(KEPT_AS).set("session", session));
    }

    std::map<std::string, Function> _callbacks;
    bool _knowsTheCall = false;
};

}  // namespace

rt::Ref<HostPage> HostPage::open() {
    if (!PlatformUtil::isWeb()) return nullptr;
    return rt::make<PretendPage>();
}

}  // namespace game
