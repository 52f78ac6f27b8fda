// The game platform. The account with its scores and achievements exists only on this phone.
#include "services/device/GoogleServices.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

using rt::Value;

class PretendGameServices : public Extension {
    Functions functions() override {
        return {
            {"signIn", does([this](Arguments given) { signIn(retain(given.at(0)), retain(given.at(1))); })},
            {"signOut", does([this](Arguments) { keep("signedIn", false); })},
            {"isSignedIn", [this](Arguments) { return kept()["signedIn"].toBool(); }},
            {"submitScore", does([this](Arguments given) {
                 note("scores", given.text(0),
                      std::max(given[1].toDouble(), kept()["scores"][given.text(0)].toDouble()));
             })},
            {"unlockAchievement",
             does([this](Arguments given) { note("achievements", given.text(0), true); })},
            {"incrementAchievement", does([this](Arguments given) {
                 const Value& steps = kept()["achievements"][given.text(0)];
                 if (steps != true) note("achievements", given.text(0), steps.toInt() + given[1].toInt());
             })},
            {"showLeaderboard", does([this](Arguments given) { show("scores", given.text(0)); })},
            {"showAchievements", does([this](Arguments) { show("achievements", ""); })}};
    }

    void signIn(Retained success, Retained failure) {
        const auto refuse = [=, this](int code, const char* reason) {
            release(success);
            callBack(failure, {Value::object({{"code", code}, {"reason", reason}})});
        };
        if (!isOnline()) return refuse(GoogleServices::ERROR_NETWORK_FAILURE, "network failure");
        ask({.kind = "signIn",
             .title = text("phone_game_account"),
             .text = text("phone_game_account_body"),
             .choices = {"signIn", "cancel"}},
            [=, this](const Answer& answer) {
                if (answer.choice != "signIn") return refuse(GoogleServices::ERROR_CANCELLED, "cancelled");
                keep("signedIn", true);
                release(failure);
                callBack(success, {true});
            });
    }

    void note(std::string_view list, const std::string& id, Value value) {
        if (kept()["signedIn"].toBool()) keep(list, Value(kept()[list]).set(id, std::move(value)));
    }

    // If the id is that of a world, the player sees the world's name, otherwise the id itself.
    static std::string nameOf(const std::string& id) {
        constexpr std::string_view A_WORLD = "hollowmere-world-";
        return id.starts_with(A_WORLD) ? text("episode_" + id.substr(A_WORLD.size())) : id;
    }

    void show(const std::string& list, const std::string& only) {
        Question sheet{.kind = list, .title = text("phone_" + list), .choices = {"close"}};
        for (const auto& [id, value] : kept()[list].members())
            if (only.empty() || only == id)
                sheet.rows.push_back({nameOf(id), value == true ? text("phone_unlocked") : value.toString()});
        if (sheet.rows.empty()) sheet.text = text("phone_nothing_yet");
        ask(std::move(sheet), [this](const Answer&) {
            tell("onGoogleActivityFinished", {GoogleServices::EVENT_POPUP_CLOSED.name.text()});
        });
    }
};

class PretendLibrary : public Extension {
    Functions functions() override { return {}; }
};

const Extensions::Entry<PretendGameServices> ENTRY{"com.vantor.googleservices", "gameservices", Form::Direct,
                                                   ANDROID};

// Extensions without functions: the game only opens them.
const Extensions::Entry<PretendLibrary> LIBRARIES[] = {
    {"com.tollgarth.androidsupport", "", Form::Bridge, ANDROID | AMAZON},
    {"com.tollgarth.tgfirebase", "", Form::Bridge, ANDROID | AMAZON},
    {"com.tollgarth.androidarch", "", Form::Bridge, ANDROID | AMAZON},
    {"com.tollgarth.androidresources", "", Form::Bridge, ANDROID | AMAZON}};

}  // namespace
}  // namespace game
