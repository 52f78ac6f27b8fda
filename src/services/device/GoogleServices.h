#pragma once
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

// The game platform's sign-in, scores and achievements: `Singleton::service<GoogleServices>()`. Without the
// extension it does nothing, and `signIn` calls neither callback.
class GoogleServices : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "GoogleServices";
    static constexpr std::string_view EXTENSION_ID = "com.vantor.googleservices";
    static constexpr rt::Message<> EVENT_POPUP_CLOSED{"event_popup_closed"};
    static constexpr int ERROR_NETWORK_FAILURE = 100, ERROR_APP_MISCONFIGURED = 101, ERROR_CANCELLED = 102;
    using Text = std::string_view;
    using Callback = std::function<void(const rt::Value&)>;  // a failure is passed as {code, reason}

    GoogleServices() : ExtensionBinding(EXTENSION_ID, "GoogleServices") {}

    void signIn(Callback successCallback = nullptr, Callback failureCallback = nullptr) {
        callDirectly("signIn", {native(std::move(successCallback)), native(std::move(failureCallback))});
    }
    void signOut() { callDirectly("signOut"); }
    bool isSignedIn() const { return callDirectly("isSignedIn").value.toBool(); }

    void submitScore(Text leaderboardId, double score) {
        callDirectly("submitScore", {leaderboardId, score});
    }
    void showLeaderboard(Text leaderboardId) { callDirectly("showLeaderboard", {leaderboardId}); }
    void showAchievements() { callDirectly("showAchievements"); }
    void unlockAchievement(Text achievementId) { callDirectly("unlockAchievement", {achievementId}); }
    void incrementAchievement(Text achievementId, int incrementSteps) {
        callDirectly("incrementAchievement", {achievementId, incrementSteps});
    }

private:
    Methods nativeMethods() override {
        return {{"onGoogleActivityFinished",
                 told([this](const NativeArguments& given) { sendText(given.text(0)); })}};
    }
    static Native native(Callback callback) {
        if (!callback) return {};
        return rt::make<NativeCallback>([callback](const NativeArguments& given) { callback(given[0]); });
    }
};

}  // namespace game
