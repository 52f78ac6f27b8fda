// The crash reporter. It saves its last reports in phone/crashes.json, without the player's id, which is
// secret. It sends them nowhere.
#include "runtime/Runtime.h"
#include "services/device/phone/Extension.h"

namespace game {
namespace {

using rt::Value;

constexpr std::size_t MOST_REPORTS = 20, MOST_LOG_LINES = 50;

Value withLast(Value list, Value item, std::size_t most) {
    list.add(std::move(item));
    if (list.size() > most) list.removeElement(0);
    return list;
}

class PretendCrashes : public Extension {
    Functions functions() override {
        return {
            {"log", does([this](Arguments given) { _log = withLast(_log, given[0], MOST_LOG_LINES); })},
            {"setCustomKey", does([this](Arguments given) { _keys.set(given.text(0), given[1]); })},
            {"setUserId", does([this](Arguments) { tellOfLastCrash(); })},  // called when the game starts up
            {"reportNonFatalError", does([this](Arguments given) { report(given[0]); })},
            {"crash", does([this](Arguments) { die("crash"); })},
            {"forceANR", does([this](Arguments) { die("not responding"); })}};
    }

    // An error that occurs in every frame is saved only once.
    void report(Value error) {
        if (std::exchange(_lastError, error) == error) return;
        error.set("time", rt::now()).set("keys", _keys).set("log", _log);
        keep("reports", withLast(kept()["reports"], error, MOST_REPORTS));
    }

    void die(std::string_view reason) {
        report(Value::object({{"reason", reason}}));
        keep("crashed", true);
        if (!rt::runtime().options().offScreen) std::_Exit(EXIT_FAILURE);
    }

    void tellOfLastCrash() {
        if (!kept()["crashed"].toBool()) return;
        keep("crashed", {});
        tell("onCrashDetectedOnPreviousExecution");
    }

    Value _keys, _log, _lastError;
};

const Extensions::Entry<PretendCrashes> ENTRY{"com.vantor.crashlytics", "crashes", Form::Direct, PHONES};

}  // namespace
}  // namespace game
