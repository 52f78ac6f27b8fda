// The app store's rating page, and a prompt that appears by itself after the number of days, uses and events
// that the game has set.
#include "runtime/clock/TimeSource.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Milliseconds A_DAY = 86'400'000;

class PretendRatings : public Extension {
    Functions functions() override {
        const auto sets = [this](const char* key) {
            return does([this, key](Arguments given) { _settings.set(key, given[0]); });
        };
        const auto reads = [this](const char* key) {
            return [this, key](Arguments) { return _settings[key]; };
        };
        const Function storePage = does([this](Arguments) {
            show(text("phone_store_page_body"), {"rate", "close"});
        });
        return {{"rateApp", storePage},
                {"rateAppInGame", storePage},
                {"rateAppInStore", storePage},
                {"rateAppWriteReview", storePage},
                {"showRatePopup", does([this](Arguments) { prompt(); })},
                {"isAppiraterEnabled", reads("enabled")},
                {"setAppiraterEnabled", sets("enabled")},
                {"getCustomRateText", reads("text")},
                {"setCustomRateText", sets("text")},
                {"setDaysUntilPrompt", sets("days")},
                {"setUsesUntilPrompt", sets("uses")},
                {"setSigEventsUntilPrompt", sets("events")},
                {"setTimeBeforeReminding", sets("remindDays")},
                {"setAppiraterUrl", nothing()},
                {"setUseURLMethod", nothing()},
                {"loadConfigData", does([this](Arguments given) {
                     for (const auto& [key, value] : given[0].members()) _settings.set(key, value);
                 })},
                {"userDidSignificantEvent", does([this](Arguments) { count("events"); })},
                {"resetSignificantEvents", does([this](Arguments) { keep("events", 0); })},
                {"_onActivate", does([this](Arguments) { count("uses"); })},
                {"_onDeactivate", nothing()}};
    }

    void count(const char* counter) {
        if (!_settings["enabled"].toBool()) return;
        if (!kept().has("firstUse")) keep("firstUse", rt::now());
        keep(counter, kept()[counter].toInt() + 1);
        if (isDue()) prompt();
    }

    bool isDue() {
        const auto reached = [this](const char* counter) {
            return kept()[counter].toInt() >= _settings[counter].toInt();
        };
        const auto passed = [this](const char* since, int days) {
            return rt::now() - kept()[since].toInt64() >= days * A_DAY;
        };
        const bool hasRule = _settings.has("days") || _settings.has("uses") || _settings.has("events");
        return hasRule && !kept()["answered"].toBool() && reached("uses") && reached("events") &&
               passed("firstUse", _settings["days"].toInt()) &&
               passed("lastPrompt", _settings["remindDays"].toInt(1));
    }

    void prompt() {
        keep("lastPrompt", rt::now());
        show(_settings["text"].toString(text("phone_rate_prompt")), {"rate", "never", "notNow"});
    }

    void show(std::string body, std::vector<std::string> choices) {
        ask({.kind = "rating",
             .title = text("phone_store_page"),
             .text = std::move(body),
             .choices = std::move(choices)},
            [this](const Answer& answer) {
                if (answer.choice == "close") return;
                if (answer.choice == "notNow") return raise("RATE_STATUS", "kEventDidOptToRemindLater");
                keep("answered", true);
                raise("RATE_STATUS",
                      answer.choice == "rate" ? "kEventDidOptToRate" : "kEventDidDeclineToRate");
            });
    }

    Value _settings;
};

const Extensions::Entry<PretendRatings> ENTRY{"com.vantor.ratings", "ratings", Form::Direct, PHONES};

}  // namespace
}  // namespace game
