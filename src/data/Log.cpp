#include "data/Log.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <mutex>
#include <strings.h>
#include <vector>

namespace rt {
namespace {

constexpr const char* LEVEL_NAMES[] = {"DEBUG", "INFO", "WARN", "ERROR"};

LogLevel levelFromEnvironment() {
    const char* wanted = std::getenv("HOLLOWMERE_LOG");
    for (int level = 0; wanted && level < int(std::size(LEVEL_NAMES)); ++level)
        if (strcasecmp(wanted, LEVEL_NAMES[level]) == 0) return LogLevel(level);
    return LogLevel::WARN;
}

struct Log {
    std::recursive_mutex mutex;
    LogLevel threshold = levelFromEnvironment();
    std::vector<const LogListener::Callback*> listeners;
};

Log& theLog() {
    static Log log;
    return log;
}

void write(LogLevel level, const char* logger, const char* format, std::va_list arguments) {
    Log& log = theLog();
    const std::lock_guard lock(log.mutex);
    if (level < log.threshold && log.listeners.empty()) return;

    char message[4096];
    std::vsnprintf(message, sizeof message, format, arguments);
    if (level >= log.threshold)
        std::fprintf(stderr, "%-5s %s: %s\n", LEVEL_NAMES[int(level)], logger, message);
    for (std::size_t i = 0; i < log.listeners.size(); ++i) (*log.listeners[i])(level, logger, message);
}

}  // namespace

// A function with variable arguments can only pass them on as a va_list.
#define LOG_AT(level)                                                                                        \
    std::va_list arguments;                                                                                  \
    va_start(arguments, format);                                                                             \
    write(level, _name, format, arguments);                                                                  \
    va_end(arguments)

void Logger::debug(const char* format, ...) const {
    LOG_AT(LogLevel::DEBUG);
}

void Logger::info(const char* format, ...) const {
    LOG_AT(LogLevel::INFO);
}

void Logger::warn(const char* format, ...) const {
    LOG_AT(LogLevel::WARN);
}

void Logger::error(const char* format, ...) const {
    LOG_AT(LogLevel::ERROR);
}

LogListener::LogListener(Callback callback) : _callback(std::move(callback)) {
    const std::lock_guard lock(theLog().mutex);
    theLog().listeners.push_back(&_callback);
}

LogListener::~LogListener() {
    const std::lock_guard lock(theLog().mutex);
    std::erase(theLog().listeners, &_callback);
}

}  // namespace rt
