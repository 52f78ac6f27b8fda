#pragma once
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

namespace RateStatusEvent {
constexpr rt::Message<> CLICK_RATE{"CLICK_RATE"}, CLICK_DECLINE{"CLICK_DECLINE"}, CLICK_LATER{"CLICK_LATER"};
}

// Opens the store's rating page, or a popup that asks the player for a rating. Without the extension it does
// nothing. Listen to `instance()`.
class Ratings : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "Ratings";
    using Text = std::string_view;

    Ratings() : ExtensionBinding("com.vantor.ratings", "Ratings") {}
    static Ratings& instance();
    static void init() { instance(); }

    static void rateApp() { call("rateApp"); }
    static void rateAppInGame() { call("rateAppInGame"); }
    static void rateAppInStore() { call("rateAppInStore"); }
    static void rateAppWriteReview() { call("rateAppWriteReview"); }
    static void showRatePopup() { call("showRatePopup"); }

    // ---- the automatic prompt ----
    static bool appiraterEnabled() { return call("isAppiraterEnabled").toBool(); }
    static void setAppiraterEnabled(bool on) { call("setAppiraterEnabled", {on}); }
    static std::optional<std::string> customRateText();
    static void setCustomRateText(Text text) { call("setCustomRateText", {text}); }
    static void resetSignificantEvents() { call("resetSignificantEvents"); }
    static void userDidSignificantEvent() { call("userDidSignificantEvent"); }
    static void setDaysUntilPrompt(int days) { call("setDaysUntilPrompt", {days}); }
    static void setUsesUntilPrompt(int uses) { call("setUsesUntilPrompt", {uses}); }
    static void setSigEventsUntilPrompt(int events) { call("setSigEventsUntilPrompt", {events}); }
    static void setTimeBeforeReminding(int days) { call("setTimeBeforeReminding", {days}); }
    static void setAppiraterUrl(Text url) { call("setAppiraterUrl", {url}); }
    static void setUseURLMethod(bool on) { call("setUseURLMethod", {on}); }
    static void loadConfigData(const rt::Value& config) { call("loadConfigData", {config}); }

private:
    void build() override;
    void onOtherStatus(const StatusEvent&) override;
    static rt::Value call(Text function, const NativeArguments& given = {}) {
        return instance().callDirectly(function, given).value;
    }
};

}  // namespace game
