// The log of a running client
//
// Entries go to the console, and some also to the backend: errors, and the entries that the configuration's
// "logging" selects. They wait in a queue that survives restarts, and are sent in part "l" of the data that
// are added to requests. An entry leaves the queue when the backend has confirmed its number. Entries from
// the rest of the game are sent in the same way.
#pragma once
#include "services/gs/core/Logger.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/live/Configuration.h"

#include <deque>
#include <set>

namespace game::gs {

enum class LogStatus { NORMAL, FIRST_SPAM, SPAM };

// Detects a logging statement that runs too often.
class LogRegistryManager {
public:
    static constexpr rt::Milliseconds LOG_REGISTRY_TIME = 10'000;
    static constexpr int LOG_SPAM_QTY = 5;

    explicit LogRegistryManager(SystemServices& system) : _system(system) {}

    static std::string getLogHash(LogLevel, std::string_view name, std::string_view format);
    LogStatus registerLog(LogLevel, std::string_view name, std::string_view format);

private:
    struct Recent {
        std::string hash;
        rt::Milliseconds time;
    };

    SystemServices& _system;
    std::deque<Recent> _recent;
    std::set<std::string> _spam;
};

class DefaultLogManager : public TraceLogManager, public OOBSource, private Persistable {
public:
    static constexpr std::size_t MAX_ENTRIES = 256;
    static constexpr std::size_t BATCH_SIZE = 32;

    DefaultLogManager(Debug& debug, Configuration& configuration, DeviceOnlyPersistence& persistence,
                      OOBManager& oob, SystemServices& system)
        : TraceLogManager(debug), _configuration(configuration), _persistence(persistence), _oob(oob),
          _system(system), _registry(system) {}

    bool isLogEnabled(std::string_view name, LogLevel) override;
    void log(LogLevel, std::string_view name, std::string_view format, const LogArguments&) override;

    rt::Value oobBuildRequest() override;
    void oobProcessResponse(const rt::Value& part) override;

protected:
    void build() override;
    void ending() override { _gameLog.reset(); }

private:
    std::string_view defaultKey() const override { return "com.vantor.gs.log.DefaultLogManager"; }
    void recover(std::string_view, int, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    bool passesFilters(LogLevel, std::string_view name, std::string_view format);
    void enqueue(LogLevel, std::string_view name, std::string_view format, const LogArguments&);
    std::int64_t currentSequence() const { return _start + std::ssize(_queue); }

    Configuration& _configuration;
    DeviceOnlyPersistence& _persistence;
    OOBManager& _oob;
    SystemServices& _system;
    PersistenceHandle _handle;
    LogLevelEvaluator _remote;
    LogRegistryManager _registry;
    std::optional<rt::LogListener> _gameLog;
    bool _writingToConsole = false;

    std::deque<rt::Value> _queue;
    std::int64_t _start = 0, _nextToSend = 0;
    int _lost = 0;
};

}  // namespace game::gs
