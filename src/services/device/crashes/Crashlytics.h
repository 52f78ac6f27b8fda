#pragma once
#include "data/Record.h"
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

struct NonFatalError {
    std::string description = "undefined", reason = "undefined", suggestion = "undefined";
    std::string productId = "undefined", domain = "undefined";
    std::int32_t code = 0;

    static const rt::FieldList& fields();
};

// The crash reporter: `Singleton::service<Crashlytics>()`. Without the extension it does nothing.
class Crashlytics : public ExtensionBinding {
public:
    static constexpr rt::Name NAME = "Crashlytics";
    static constexpr rt::Message<> CRASH_ON_PREVIOUS_EXECUTION{"crash_on_prev_exec_evt"};
    using Text = std::string_view;

    Crashlytics() : ExtensionBinding("com.vantor.crashlytics", "CrashlyticsLib") {}

    void log(Text message);  // throws an ArgumentError for an empty message
    void setCustomKey(Text key, Text value) { callDirectly("setCustomKey", {key, value}); }
    void setUserId(Text id) { callDirectly("setUserId", {id}); }
    void reportNonFatalError(const NonFatalError& error) {
        callDirectly("reportNonFatalError", {rt::writeRecord(error)});
    }

    // Causes a crash, to test the reporter.
    void crash() { callDirectly("crash"); }
    void forceANR() { callDirectly("forceANR"); }

private:
    Methods nativeMethods() override;
};

// Turns uncaught errors into non-fatal reports.
class CrashlyticsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CrashlyticsManager";

    void init();
    void error(std::string_view error);  // the first line is the message; does nothing before `init`

private:
    bool _initialised = false;
};

// Sets each of the reporter's keys at most once every 30 seconds.
class NativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NativeManager";

    void crashlytics_setCustomKey(std::string_view key, std::string_view value);

private:
    static constexpr std::int64_t _cooldown = 30'000;
    std::map<std::string, std::int64_t> _lastPass;
};

}  // namespace game
