#pragma once
#include "services/device/bridge/ExtensionBinding.h"

namespace game {

// A native function failed, or native code threw.
class NativeError : public std::runtime_error {
public:
    // `nativeData`: {message, error: {message, stacktrace, cause}}
    explicit NativeError(const rt::Value& nativeData, std::string_view source = {});

    const rt::Value nativeData;
    const std::string stackTrace;
};

struct NEXInfo {
    std::string id, version, description;

    bool isSnapshot() const { return description.find('*') != description.npos; }
    static std::optional<NEXInfo> read(std::string_view extensionId);  // from the extension's descriptor
};

namespace NEXLogLevel {
constexpr int DEBUG = 0, WARN = 2, FAIL = 3;
}

struct NEXLogEvent {
    rt::Value log;

    int severity() const { return log["severity"].toInt(); }
    std::string message() const { return log["message"].toString(); }
    std::optional<NativeError> error() const;
};

// Events that belong to no particular extension.
class NativeEvents : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "NativeEvents";
    static constexpr rt::Message<NativeError> NEXUncaughtErrorEvent{"nexUncaughtErrorEvt"};
    static constexpr rt::Message<> ResourcesRemappedEvent{"NEX_RESOURCES_REMAPPED"};

    static NativeEvents& instance();
    const std::optional<NEXInfo>& getNEXInfo();  // describes the bridge itself

private:
    std::optional<NEXInfo> _info;
};

// The bridge: the base class of wrappers such as StoreKit. Their native functions return a record
// {status, result, error}, and the native side calls the game through "tk3MethodHandler".
class NativeLibrary : public ExtensionBinding {
public:
    static constexpr rt::Message<NEXLogEvent> LOGGING{"NEXLogging"};
    static constexpr int FAILURE = -1;

    // Returns an empty value if the result is false, 0 or empty, or if there is no extension. Throws a
    // NativeError if the call fails.
    Native call(std::string_view functionName, const NativeArguments& = {}) const;
    const std::optional<NEXInfo>& getNEXInfo();

    Native invoke(std::string_view method, const NativeArguments&) override;
    Native tk3MethodHandler(std::string_view methodName, const NativeArguments&);

protected:
    using ExtensionBinding::ExtensionBinding;

    void build() override;
    virtual void context_statusEventHandler(const StatusEvent&) {}

private:
    void onOtherStatus(const StatusEvent&) override;
    void reportUncaughtException(const rt::Value& record);

    std::optional<NEXInfo> _info;
};

}  // namespace game
