#include "services/gs/live/DefaultLogManager.h"

#include "data/DataUtils.h"
#include "data/formats/Md5.h"

#include <thread>

namespace game::gs {
namespace {

using rt::Value;

const Injectable<DefaultLogManager, Debug, Configuration, DeviceOnly, OOBManager, SystemServices> CLASS{
    "com.vantor.gs.log.DefaultLogManager"};

constexpr std::size_t HASH_LENGTH = 10;
constexpr std::size_t LONGEST_ARGUMENT = 4096;

Value plain(const Value& argument) {
    if (!argument.isText() && !argument.isArray() && !argument.isObject()) return argument;
    const std::string text = rt::DataUtils::toString(argument);
    if (text.size() <= LONGEST_ARGUMENT) return text;
    std::size_t end = LONGEST_ARGUMENT - 3;
    while (end > 0 && (text[end] & 0xc0) == 0x80) --end;  // never cuts a character in two
    return text.substr(0, end) + "...";
}

}  // namespace

std::string LogRegistryManager::getLogHash(LogLevel level, std::string_view name, std::string_view format) {
    return rt::md5(sprintf("%s-%s-%s", int(level), name, format)).substr(0, HASH_LENGTH);
}

LogStatus LogRegistryManager::registerLog(LogLevel level, std::string_view name, std::string_view format) {
    const std::string hash = getLogHash(level, name, format);
    if (_spam.contains(hash)) return LogStatus::SPAM;
    const rt::Milliseconds now = _system.runtimeInMilliseconds();
    while (!_recent.empty() && now - _recent.front().time > LOG_REGISTRY_TIME) _recent.pop_front();
    _recent.push_back({hash, now});
    if (std::ranges::count(_recent, hash, &Recent::hash) < LOG_SPAM_QTY) return LogStatus::NORMAL;
    _spam.insert(hash);
    return LogStatus::FIRST_SPAM;
}

void DefaultLogManager::build() {
    TraceLogManager::build();
    _handle = _persistence.registerObject(*this);
    _oob.registerSource("l", *this);
    const auto readLevels = [this] { _remote.setLevels(_configuration.data()["logging"]); };
    readLevels();
    on(_configuration, rt::CHANGE, readLevels);

    _gameLog.emplace([this, ours = std::this_thread::get_id()](LogLevel level, std::string_view name,
                                                               std::string_view message) {
        if (std::this_thread::get_id() != ours || _writingToConsole || !_remote.isEnabled(name, level))
            return;
        if (passesFilters(level, name, message)) enqueue(level, name, message, {});
    });
}

bool DefaultLogManager::isLogEnabled(std::string_view name, LogLevel level) {
    return TraceLogManager::isLogEnabled(name, level) || _remote.isEnabled(name, level);
}

void DefaultLogManager::log(LogLevel level, std::string_view name, std::string_view format,
                            const LogArguments& arguments) {
    if (!isLogEnabled(name, level) || !passesFilters(level, name, format)) return;
    _writingToConsole = true;
    TraceLogManager::log(level, name, format, arguments);
    _writingToConsole = false;
    if (_remote.isEnabled(name, level)) enqueue(level, name, format, arguments);
}

bool DefaultLogManager::passesFilters(LogLevel level, std::string_view name, std::string_view format) {
    const std::string hash = LogRegistryManager::getLogHash(level, name, format);
    const Value& share = _configuration.data()["logging_filter"][name][hash];
    if (share.isNumber() && _system.random() >= share.toDouble()) return false;
    if (_registry.registerLog(level, name, format) == LogStatus::FIRST_SPAM)
        enqueue(LogLevel::ERROR, "__internal", "(%s) spammy error found in %s.\n\n(%d) %s",
                {{hash, name, int(level), format}});
    return true;
}

void DefaultLogManager::enqueue(LogLevel level, std::string_view name, std::string_view format,
                                const LogArguments& arguments) {
    std::vector<Value> values;
    for (const Value& argument : arguments.values) values.push_back(plain(argument));
    Value entry = Value::object({{"t", _system.epochMilliseconds()},
                                 {"l", int(level)},
                                 {"n", name},
                                 {"f", values.empty() ? std::string(format) : vsprintf(format, values)}});
    _queue.push_back(entry.set("e", arguments.error));
    for (; _queue.size() > MAX_ENTRIES; ++_start, ++_lost) _queue.pop_front();
    _persistence.persist(*this);
}

Value DefaultLogManager::oobBuildRequest() {
    if (_nextToSend >= currentSequence()) return {};
    const std::int64_t first = std::max(_nextToSend, _start);
    Value entries;
    for (auto entry = _queue.begin() + (first - _start); entry != _queue.end() && entries.size() < BATCH_SIZE;
         ++entry)
        entries.add(*entry);
    Value part = Value::object({{"s", first}, {"e", entries}});
    if (_lost > 0) part.set("l", std::exchange(_lost, 0));
    _nextToSend = currentSequence();
    return part;
}

void DefaultLogManager::oobProcessResponse(const Value& part) {
    if (!part["s"].isNumber()) return;
    _nextToSend = std::clamp(part["s"].toInt64(), _start, currentSequence());
    for (; _start < _nextToSend; ++_start) _queue.pop_front();
    _persistence.persist(*this);
}

void DefaultLogManager::recover(std::string_view, int, const Value& blob) {
    _start = _nextToSend = std::uint32_t(blob["s"].toInt64());
    _queue.assign(blob["q"].elements().begin(), blob["q"].elements().end());
    _lost = blob["l"].toInt();
}

Value DefaultLogManager::persist(std::string_view) {
    return Value::object({{"s", _start}, {"q", rt::writeRecord(_queue)}, {"l", _lost}});
}

}  // namespace game::gs
