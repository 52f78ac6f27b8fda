#include "services/gs/core/Logger.h"

#include "services/gs/core/Format.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/Utils.h"

#include <cstdio>

namespace game::gs {
namespace {

using rt::Value;

constexpr std::string_view DEFAULT_KEY = ".default";
constexpr int ERRORS_ONLY = int(LogLevel::ERROR);

const Injectable<NullLogManager> NULL_MANAGER{"com.vantor.gs.log.NullLogManager"};
const Injectable<TraceLogManager, Debug> TRACE_MANAGER{"com.vantor.gs.log.TraceLogManager"};

// Warnings and errors go to the game's own log, and other entries directly to the console.
void writeToConsole(LogLevel level, std::string_view logger, std::string_view format,
                    const LogArguments& arguments) {
    std::string message = vsprintf(format, arguments.values);
    if (arguments.error.isObject())
        message += sprintf("\n%s: %s", arguments.error["t"], arguments.error["m"]);
    const std::string name(logger);
    if (level == LogLevel::ERROR)
        rt::Logger(name.c_str()).error("%s", message.c_str());
    else if (level == LogLevel::WARN)
        rt::Logger(name.c_str()).warn("%s", message.c_str());
    else
        std::fputs(sprintf("%s %s %s\n", toString(level), name, message).c_str(), stderr);
}

std::string describe(const std::exception& error) {
    const Value data = ErrorUtils::errorAsData(error);
    return sprintf("err(%s,%s,%s)", data["id"], data["t"], data["m"]);
}

}  // namespace

std::string_view toString(LogLevel level) {
    constexpr std::string_view NAMES[] = {"DEBUG", "INFO", "WARN", "ERROR"};
    return std::size_t(level) < std::size(NAMES) ? NAMES[std::size_t(level)] : "????";
}

void LogArguments::addError(const std::exception& given) {
    values.emplace_back(given.what());
    if (error.isAbsent()) error = ErrorUtils::errorAsData(given);
}

bool DefaultLogger::isLevelEnabled(LogLevel level) const {
    LogManager* manager = Current::logManager.get();
    return manager ? manager->isLogEnabled(_name, level) : level == LogLevel::ERROR;
}

void DefaultLogger::write(LogLevel level, std::string_view format, const LogArguments& arguments) const {
    if (const auto manager = Current::logManager.lock()) return manager->log(level, _name, format, arguments);
    writeToConsole(level, _name, format, arguments);
}

// ---- levels ----

void LogLevelEvaluator::setLevels(Value levels) {
    _levels = std::move(levels);
    _cache.clear();
}

bool LogLevelEvaluator::isEnabled(std::string_view name, LogLevel level) {
    auto known = _cache.find(name);
    if (known == _cache.end()) known = _cache.emplace(name, minimumOf(name)).first;
    return int(level) >= known->second;
}

int LogLevelEvaluator::minimumOf(std::string_view name) const {
    for (std::size_t end = name.size(); end != name.npos; end = name.rfind('.')) {
        name = name.substr(0, end);
        const Value& level = _levels[name];
        if (level.isBool()) return level.toBool() ? int(LogLevel::DEBUG) : ERRORS_ONLY;
        if (level.isNumber()) return level.toInt();
    }
    return _levels[DEFAULT_KEY].isNumber() ? _levels[DEFAULT_KEY].toInt() : ERRORS_ONLY;
}

void TraceLogManager::build() {
    LogManager::build();
    readLevels();
    on(*_debug, Debug::CHANGE, [this] { readLevels(); });
}

void TraceLogManager::readLevels() {
    const Value& flag = _debug->getDebug(DebugFlags::LOGGING);
    if (flag.isObject()) return _console.setLevels(flag);
    _console.setLevels(Value().set(DEFAULT_KEY, flag == true ? int(LogLevel::DEBUG) : flag));
}

void TraceLogManager::log(LogLevel level, std::string_view name, std::string_view format,
                          const LogArguments& arguments) {
    if (_console.isEnabled(name, level)) writeToConsole(level, name, format, arguments);
}

// ---- steps for error reports ----

void ErrorContext::push(std::string frame) {
    _logger.debug("push() sz=%s frame=%s", _frames.size(), frame);
    _frames.push_back({std::move(frame)});
}

void ErrorContext::step(std::string step) {
    _logger.debug("step() step=%s", step);
    if (!_frames.empty()) _frames.back().step = std::move(step);
}

void ErrorContext::pop() {
    _logger.debug("pop() sz=%s", _frames.size());
    if (!_frames.empty()) _frames.pop_back();
}

void ErrorContext::report(std::string_view message, const std::exception* error) const {
    std::string frames, info = "n/a";
    for (const Frame& frame : _frames) frames += (frames.empty() ? "" : ";") + frame.text;
    try {
        if (_additionalInfo) info = _additionalInfo();
    } catch (const std::exception& failure) {
        info = describe(failure);
    }
    _logger.error("%s,step=%s,ctx=%s,err=%s,info=%s", message, _frames.empty() ? "" : _frames.back().step,
                  frames, error ? describe(*error) : "null", info);
}

}  // namespace game::gs
