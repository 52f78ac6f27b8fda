// The game's connection to the social network: on a phone the extension, elsewhere the web client.
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/device/HostMachine.h"
#include "services/device/phone/Extension.h"
#include "services/device/phone/SocialAccount.h"
#include "services/device/social/EmulatedFacebook.h"

namespace game {
namespace {

using rt::Value;

using namespace SocialAccount;

constexpr const char* OFFLINE = "There is no network";
constexpr double ADVERT_SECONDS = 5;

class PretendSocial : public Extension {
    Functions functions() override {
        Functions all = cloudFunctions();
        const auto whenLoggedIn = [this](std::function<Value()> read) {
            return [this, read](Arguments) { return isValid(session()) ? read() : Value(); };
        };
        all.insert(
            {{"applicationId", [](Arguments) { return Singleton::gameConfig().FB_APP_ID; }},
             {"isSessionValid", [this](Arguments) { return isValid(session()); }},
             {"userId", whenLoggedIn(id)},
             {"userName", whenLoggedIn([this] { return graph(session(), "me", {}, "GET")["name"]; })},
             {"accessToken", whenLoggedIn([this] { return session()["accessToken"]; })},
             {"expirationDate", whenLoggedIn([this] { return session()["expireDate"]; })},
             {"limitedLogin", whenLoggedIn([this] { return session()["limited"]; })},
             {"permissions", [this](Arguments) { return permissionsThatAre(true); }},
             {"declinedPermissions", [this](Arguments) { return permissionsThatAre(false); }},
             {"loginWithReadPermissions",
              does([this](Arguments given) { login(given[0], retain(given.at(1)), false); })},
             {"loginWithPublishPermissions",
              does([this](Arguments given) { login(given[0], retain(given.at(2)), false); })},
             {"limitedLoginWithPermissions",
              does([this](Arguments given) { login(given[0], retain(given.at(2)), true); })},
             {"logout", does([this](Arguments) { endSession(SessionEvent::LOGOUT); })},
             {"refreshCurrentAccessToken", does([this](Arguments given) { refresh(retain(given.at(0))); })},
             {"showDialog", does([this](Arguments given) { showDialog(given[1], retain(given.at(2))); })},
             {"graph", does([this](Arguments given) {
                  callBack(retain(given.at(3)), {graph(session(), given.text(0), given[1], given.text(2))});
              })},
             {"logEvent", nothing()},
             {"useNativePopups", nothing()},
             {"setGraphApiVersion", does([this](Arguments given) { _graphVersion = given[0]; })},
             {"getGraphApiVersion", [this](Arguments) { return _graphVersion; }},
             {"setAdvertiserTrackingEnabled", does([this](Arguments given) { keep("tracking", given[0]); })},
             {"isAdvertiserTrackingEnabled", [this](Arguments) { return kept()["tracking"]; }}});
        return all;
    }

    void opened() override { tell("onFBInitialized"); }

    // ---- the session ----

    const Value& session() { return kept()["session"]; }

    Value permissionsThatAre(bool granted) {
        Value names = Value::array();
        for (const auto& [name, state] : session()["permissions"].members())
            if (state == granted) names.add(name);
        return names;
    }

    void login(const Value& wanted, Retained callback, bool limited) {
        const auto answerWith = [=, this](const SessionEvent::Type& type, Value error = {}) {
            callBack(callback, {Value::object({{"eventType", type.name.text()}}).set("error", error)});
        };
        if (!isOnline()) return answerWith(SessionEvent::LOGIN_FAILED, OFFLINE);
        ask(loginSheet(session(), wanted), [=, this](const Answer& answer) {
            const Outcome outcome = outcomeOf(answer, session(), wanted);
            if (!outcome.error.empty()) return answerWith(SessionEvent::LOGIN_FAILED, outcome.error);
            Value next = outcome.session;
            if (outcome.agreed) next.set("limited", limited);
            if (isValid(next)) keep("session", next);
            answerWith(outcome.agreed ? SessionEvent::LOGIN : SessionEvent::LOGIN_CANCELED);
        });
    }

    void endSession(const SessionEvent::Type& how) {
        keep("session", {});
        raise("SESSION", how.name.text());
    }

    void refresh(Retained callback) {
        if (isValid(session()) && isOnline()) {
            keep("session", renewed(session()));
            raise("SESSION", SessionEvent::LOGIN_EXTENDED.name.text());
        } else if (session().isObject() && !isValid(session())) {
            endSession(SessionEvent::LOGIN_LOST);
        }
        callBack(callback, {});
    }

    void showDialog(const Value& params, Retained callback) {
        if (const Value account = graph(session(), "me", {}, "GET"); account.has("error"))
            return callBack(callback, {Facebook::DIALOG_FAILED, account});
        const bool isRequest = params["method"] == Facebook::DIALOG_METHOD_GAME_REQUEST;
        ask(dialog(params, isRequest), [=, this](const Answer& answer) {
            if (answer.choice != "send")
                return callBack(callback, {Facebook::DIALOG_CANCELED, Value::object()});
            callBack(callback, {Facebook::DIALOG_SUCCESS, sent(params, isRequest)});
        });
    }

    std::string newId() {
        keep("lastId", kept()["lastId"].toInt() + 1);
        return id() + "_" + kept()["lastId"].toString();
    }

    // ---- cloud games ----

    using Reply = std::function<void(const Value&)>;

    // The callback, which is the last argument, gets an error until the game has called "gg_cg_init".
    Function inTheCloud(std::function<void(const Value& subject, Reply)> work) {
        return does([this, work](Arguments given) {
            const Reply reply = [this, callback = retain(given.at(given.all().size() - 1))](
                                    const Value& answer) { callBack(callback, {answer}); };
            if (!_cloudStarted || !isOnline())
                return reply(failure(_cloudStarted ? OFFLINE : "Cloud games have not been started"));
            work(given[0], reply);
        });
    }

    Functions cloudFunctions() {
        const Function succeeds = inTheCloud([](const Value&, Reply reply) { reply(Value::object()); });
        const Function advert = inTheCloud([this](const Value&, Reply reply) { showAdvert(reply); });
        return {
            {"gg_isConnected", [this](Arguments) { return isValid(session()) && isOnline(); }},
            {"gg_uploadMedia", nothing()},
            {"gg_cg_init", does([this](Arguments) { _cloudStarted = true; })},
            {"gg_cg_initialized", [this](Arguments) { return _cloudStarted; }},
            {"gg_cg_getOpeningNotificationPayload", [this](Arguments) { return openingPayload(); }},
            {"gg_cg_scheduleLocalNotification", inTheCloud([this](const Value& notification, Reply reply) {
                 keep("notification",
                      Value(notification)
                          .set("due", rt::now() + notification["timeInterval"].toInt64() * 1000));
                 reply(Value::object());
             })},
            {"gg_cg_iap_onReady", succeeds},
            {"gg_cg_iap_getCatalog", succeeds},
            {"gg_cg_iap_getPurchases",
             inTheCloud([this](const Value&, Reply reply) { reply(unconsumed()); })},
            {"gg_cg_iap_purchase",
             inTheCloud([this](const Value& product, Reply reply) { purchase(product, reply); })},
            {"gg_cg_iap_consumePurchase", inTheCloud([this](const Value& token, Reply reply) {
                 Value purchases = kept()["purchases"];
                 const bool known = purchases.remove(token.text());
                 keep("purchases", purchases);
                 reply(known ? Value::object() : failure("There is no such purchase"));
             })},
            {"gg_cg_ads_loadRewardedVideo", succeeds},
            {"gg_cg_ads_loadInterstitialAd", succeeds},
            {"gg_cg_ads_showRewardedVideo", advert},
            {"gg_cg_ads_showInterstitialAd", advert}};
    }

    // Pretends that the player opened the game by tapping the latest notification, if that is already due.
    Value openingPayload() {
        const Value& notification = kept()["notification"];
        return notification["due"].toInt64() <= rt::now() ? notification["payload"] : Value();
    }

    Value unconsumed() {
        Value numbered = Value::object();
        for (const auto& [token, record] : kept()["purchases"].members())
            numbered.set(std::to_string(numbered.size()), record);
        return numbered;
    }

    void purchase(const Value& product, Reply reply) {
        ask({.kind = "payment",
             .title = product.toString(),
             .text = text("phone_cloud_payment"),
             .choices = {"pay", "cancel"}},
            [=, this](const Answer& answer) {
                if (answer.choice != "pay") return reply(failure("The purchase was cancelled"));
                const std::string token = newId();
                const Value record = Value::object({{"productID", product}, {"purchaseToken", token}});
                keep("purchases", Value(kept()["purchases"]).set(token, record));
                reply(record);
            });
    }

    void showAdvert(Reply reply) {
        ask({.kind = "advert",
             .title = text("phone_cloud_advert"),
             .text = text("phone_cloud_advert_body"),
             .choices = {"done", "close"},
             .picture = "juice_glass",
             .countdown = ADVERT_SECONDS},
            [reply](const Answer& answer) {
                reply(answer.choice == "done" ? Value::object() : failure("The advert was closed early"));
            });
    }

    Value _graphVersion = "v1.0";
    bool _cloudStarted = false;
};

class PretendWebClient : public SocialWebClient {
    void init(Text, Callback callback) override {
        answer(callback, isValid(session()) ? session() : Value());
    }

    void login(rt::Rect, Callback callback) override {
        if (!HostMachine::instance().hasNetworkLink()) return answer(callback, failure(OFFLINE));
        Phone::instance().ask(loginSheet({}, {}), guarded([this, callback](const Answer& given) {
                                  const Outcome outcome = outcomeOf(given, session(), {});
                                  if (!outcome.agreed)
                                      return answer(callback, failure("The login was cancelled"));
                                  keep(outcome.session);
                                  answer(callback, session());
                              }));
    }

    void logout(Callback callback) override {
        keep({});
        answer(callback, true);
    }

    void api(Text path, const Value& params, Text method, Callback callback) override {
        answer(callback, graph(session(), path, params, method));
    }

    static Value session() { return Phone::kept(KEPT_AS)["session"]; }
    static void keep(const Value& session) {
        Phone::keep(KEPT_AS, Phone::kept(KEPT_AS).set("session", session));
    }

    void answer(Callback callback, const Value& outcome) {
        afterMs(
            0, [callback, outcome] { callback(outcome.has("error") ? Value() : outcome, outcome["error"]); });
    }
};

const Extensions::Entry<PretendSocial> ENTRY{"com.ordwin.facebook", KEPT_AS, Form::Bridge, PHONES};

}  // namespace

rt::Ref<SocialWebClient> SocialWebClient::open() {
    return rt::make<PretendWebClient>();
}

}  // namespace game
