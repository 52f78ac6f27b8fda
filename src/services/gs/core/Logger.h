// The client's log
//
//     constexpr Logger LOG = getLogger("com.vantor.gs.state.DeviceStateManager");
//     LOG.debug("-> v=%s", version);
//
// A logger only passes its entries to the current LogManager. The console shows errors, and the entries that
// the debug flag "gsLogging" selects. A running client also sends entries to the backend (see
// live/DefaultLogManager.h). Formats are those of Format.h; an argument may also be an exception.
#pragma once
#include "data/Log.h"
#include "services/gs/Debug.h"

#include <map>

namespace game::gs {

using rt::LogLevel;
std::string_view toString(LogLevel);

struct LogArguments {
    template <class T> void add(const T& argument) {
        if constexpr (std::is_base_of_v<std::exception, T>)
            addError(argument);
        else
            values.emplace_back(argument);
    }
    void addError(const std::exception&);

    std::vector<rt::Value> values;
    rt::Value error;  // the first exception among the arguments, as data
};

class LogManager : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.log.LogManager";

    virtual bool isLogEnabled(std::string_view name, LogLevel) = 0;
    virtual void log(LogLevel, std::string_view name, std::string_view format, const LogArguments&) = 0;
};

struct Current {
    static inline rt::Weak<LogManager> logManager;  // without a manager, errors go to the console
};

class DefaultLogger {
public:
    constexpr explicit DefaultLogger(std::string_view name) : _name(name) {}

    std::string_view name() const { return _name; }
    bool isDebugEnabled() const { return isLevelEnabled(LogLevel::DEBUG); }
    bool isLevelEnabled(LogLevel) const;

    template <class... A> void debug(std::string_view format, const A&... a) const {
        log(LogLevel::DEBUG, format, a...);
    }
    template <class... A> void info(std::string_view format, const A&... a) const {
        log(LogLevel::INFO, format, a...);
    }
    template <class... A> void warn(std::string_view format, const A&... a) const {
        log(LogLevel::WARN, format, a...);
    }
    template <class... A> void error(std::string_view format, const A&... a) const {
        log(LogLevel::ERROR, format, a...);
    }

private:
    template <class... A> void log(LogLevel level, std::string_view format, const A&... given) const {
        if (!isLevelEnabled(level)) return;
        LogArguments arguments;
        (arguments.add(given), ...);
        write(level, format, arguments);
    }
    void write(LogLevel, std::string_view format, const LogArguments&) const;

    std::string_view _name;
};
using Logger = DefaultLogger;

constexpr Logger getLogger(std::string_view name) {
    return Logger(name);
}

// Reads minimum levels by name prefix: {".default": 3, "com.vantor.gs.state": 0}. The longest prefix wins.
class LogLevelEvaluator {
public:
    void setLevels(rt::Value);
    bool isEnabled(std::string_view name, LogLevel);

private:
    int minimumOf(std::string_view name) const;

    rt::Value _levels;
    std::map<std::string, int, std::less<>> _cache;
};

class NullLogManager : public LogManager {
public:
    bool isLogEnabled(std::string_view, LogLevel) override { return false; }
    void log(LogLevel, std::string_view, std::string_view, const LogArguments&) override {}
};

// Writes to the console.
class TraceLogManager : public LogManager {
public:
    explicit TraceLogManager(Debug& debug) : _debug(&debug) {}

    bool isLogEnabled(std::string_view name, LogLevel level) override {
        return _console.isEnabled(name, level);
    }
    void log(LogLevel, std::string_view name, std::string_view format, const LogArguments&) override;

protected:
    void build() override;

private:
    void readLevels();

    const rt::Ref<Debug> _debug;
    LogLevelEvaluator _console;
};

// Records what is being done, and at which step, for error reports.
class ErrorContext {
public:
    explicit ErrorContext(Logger logger, rt::Function<std::string()> additionalInfo = {})
        : _logger(logger), _additionalInfo(std::move(additionalInfo)) {}

    void push(std::string frame);
    void step(std::string step);
    void pop();
    void report(std::string_view message, const std::exception* = nullptr) const;

private:
    struct Frame {
        std::string text, step;
    };

    Logger _logger;
    rt::Function<std::string()> _additionalInfo;
    std::vector<Frame> _frames;
};

}  // namespace game::gs
