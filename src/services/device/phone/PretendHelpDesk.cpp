// The help desk: a few articles, and a conversation with automatic replies.
#include "services/Singleton.h"
#include "services/device/Helpshift.h"
#include "services/device/phone/Extension.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

using rt::Value;

constexpr std::size_t MOST_MESSAGES = 40;
constexpr std::string_view DELETION_TAG = "ios_account_deletion_request";

class PretendHelpDesk : public Extension {
    Functions functions() override {
        return {
            {"isAvailable", answers(true)},
            {"initSDK", nothing()},
            {"updateSDKConfig", nothing()},
            {"showFAQ", does([this](Arguments given) {
                 announce(HelpshiftEvent::SESSION_STARTED);
                 showArticles(given[1]);
             })},
            {"showConversation", does([this](Arguments given) {
                 announce(HelpshiftEvent::SESSION_STARTED);
                 beginRequest(given[0]);
             })},
            {"requestUnreadMessages", does([this](Arguments given) { callBack(retain(given.at(0)), {0}); })},
            {"requestActiveConversationCheck",
             does([this](Arguments given) { callBack(retain(given.at(0)), {int(_underWay)}); })},
            {"loginUser", nothing()},
            {"logoutUser", nothing()},
            {"addLog", nothing()},
            {"leaveBreadcrumb", nothing()},
            {"clearBreadcrumbs", nothing()},
            {"registerDeviceToken", nothing()}};
    }

    template <class T> void announce(const rt::Message<T>& event, Value message = {}) {
        tell("onHelpshiftEventReceived",
             {Value::object({{"type", event.name.text()}}).set("message", message)});
    }

    void showArticles(const Value& config) {
        const Value& custom = config["customData"];
        const int only = custom["singleFaqWindow"]["faqId"].toInt();
        Question sheet{.kind = "help", .title = text("phone_help"), .choices = {"close"}};
        for (int id = 1; Singleton::textManager().hasKey("phone_faq_" + std::to_string(id)); ++id)
            if (const std::string key = "phone_faq_" + std::to_string(id); only == 0 || only == id)
                sheet.rows.push_back({text(key), text(key + "_body")});
        if (config["allowContactUs"].toBool()) sheet.choices = {"contact", "close"};
        ask(std::move(sheet), [this, config](const Answer& answer) {
            answer.choice == "contact" ? beginRequest(config) : announce(HelpshiftEvent::SESSION_FINISHED);
        });
    }

    void beginRequest(const Value& config) {
        const Value& request = config["customData"]["conversationWindow"];
        _aboutDeletion = std::ranges::count(request["tags"].elements(), Value(DELETION_TAG)) > 0;
        showConversation(request["prefillText"].toString());
    }

    void showConversation(const std::string& prefill) {
        Question sheet{.kind = "help",
                       .title = text("phone_conversation"),
                       .text = text("phone_conversation_body"),
                       .choices = {"send", "close"},
                       .input = prefill};
        for (const Value& message : kept()["conversation"].elements())
            sheet.rows.push_back(
                {text(message["mine"].toBool() ? "phone_you" : "phone_help"), message["text"].toString()});
        ask(std::move(sheet),
            [this](const Answer& answer) { answer.choice == "send" ? onSend(answer.input) : leave(); });
    }

    // The first message starts a conversation; later messages are replies.
    void onSend(const std::string& message) {
        if (message.empty()) return showConversation("");
        const bool isReply = std::exchange(_underWay, true);
        write(true, message);
        isReply ? announce(HelpshiftEvent::UserRepliedConversationWithMessageEvent, message)
                : announce(HelpshiftEvent::CONVERSATION_STARTED);
        if (_aboutDeletion && isReply) return leave();
        write(false, text(_aboutDeletion ? "phone_confirm_deletion" : "phone_nobody_reads"));
        showConversation("");
    }

    void write(bool mine, const std::string& message) {
        Value messages = kept()["conversation"];
        messages.add(Value::object({{"mine", mine}, {"text", message}}));
        if (messages.size() > MOST_MESSAGES) messages.removeElement(0);
        keep("conversation", messages);
    }

    void leave() {
        if (std::exchange(_underWay, false)) announce(HelpshiftEvent::CONVERSATION_FINISHED);
        announce(HelpshiftEvent::SESSION_FINISHED);
    }

    bool _underWay = false, _aboutDeletion = false;
};

const Extensions::Entry<PretendHelpDesk> ENTRY{"com.tollgarth.helpshift", "helpdesk", Form::Bridge, PHONES};

}  // namespace
}  // namespace game
