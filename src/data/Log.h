#pragma once
#include <functional>
#include <string_view>

namespace rt {

enum class LogLevel { DEBUG, INFO, WARN, ERROR };

// `static constexpr Logger LOG = getLogger("Lives");` then `LOG.warn("%d lives in the save", lives);`
class Logger {
public:
    constexpr explicit Logger(const char* name) : _name(name) {}

    [[gnu::format(printf, 2, 3)]] void debug(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void info(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void warn(const char* format, ...) const;
    [[gnu::format(printf, 2, 3)]] void error(const char* format, ...) const;

private:
    const char* _name;
};

constexpr Logger getLogger(const char* name) {
    return Logger(name);
}

// HOLLOWMERE_LOG (debug, info, warn or error) sets the lowest level that goes to the terminal; default: warn.

// Receives every line, of any level, for as long as it exists.
class LogListener {
public:
    using Callback = std::function<void(LogLevel, std::string_view logger, std::string_view message)>;
    explicit LogListener(Callback);
    LogListener(const LogListener&) = delete;
    ~LogListener();

private:
    Callback _callback;
};

}  // namespace rt
