// This game uses FileStore. The descriptor that is passed to GS::init can select one of these stores
// instead. Each keeps all values in one document, and never calls the callback that `setValue` gets.
#pragma once
#include "services/gs/core/Bootstrap.h"
#include "services/gs/core/SystemServices.h"
#include "services/gs/state/AbstractStore.h"

namespace game::gs {

class DocumentStore : public AbstractStore {
public:
    using AbstractStore::AbstractStore;

protected:
    enum class Access { Read, Write };
    virtual std::string mapKey(const std::string& key, Access) { return key; }
    virtual void didChange() = 0;

    rt::Value loadValue(const std::string& key) override { return _document[mapKey(key, Access::Read)]; }
    void didUpdateStore(const std::string& key, Written) override;
    void clearStore(Old) override;

    rt::Value _document = rt::Value::object();
};

// For a desktop: one small file, which is written after every change. Throws an APIError if a write fails.
class SharedObjectStore : public DocumentStore {
public:
    static constexpr int MAX_FLUSH_ERROR_LOG = 2;
    static constexpr int SHARED_OBJECT_ERROR_ID = 2130;

    using DocumentStore::DocumentStore;
    void open(const rt::Value& descriptor) override;
    void commit() override;
    void commitSoon() override {}  // each change is written at once

protected:
    void didChange() override;

private:
    std::string _path;
    int _errorsLogged = 0;
};

// The format of early versions: one gzipped JSON file, and the previous one as a backup.
class FileStoreV1 : public DocumentStore {
public:
    static constexpr rt::Milliseconds FLUSH_DELAY = 100;
    static constexpr rt::Milliseconds FLUSH_DELAY_MAX = 5000;
    static constexpr int LOW_STORAGE_THRESHOLD_MULTIPLIER = 2;

    FileStoreV1(rt::Ref<Debug> debug, SystemServices& system)
        : DocumentStore(std::move(debug)), _system(system) {}
    void open(const rt::Value& descriptor) override;
    void commit() override;

protected:
    void didChange() override;

private:
    void load(const rt::Value& descriptor);
    std::error_code writeFile();
    void checkFreeSpace(std::uint64_t needed);

    SystemServices& _system;
    std::string _base;
    rt::Handle _timer;
    std::optional<rt::Milliseconds> _firstUnwritten;
    std::optional<std::uint64_t> _lowSpace;
    bool _failing = false, _inBackground = false, _writing = false;
};

// For a web page: the data are on the server, which sends them when the client starts. Changes are sent to
// the server as deltas, one request at a time.
class RemoteStore : public DocumentStore, public Bootstrappable {
public:
    static constexpr int DEFAULT_FLUSH_DELAY = 500;
    static constexpr int DEFAULT_CONFIRMATION_DELAY = 500;

    RemoteStore(Environment&, rt::Ref<Debug>, Connection&);
    void open(const rt::Value&) override {}
    void commit() override { scheduleFlush(0); }

    std::string_view bootstrapKey() const override { return "p"; }
    rt::Value bootstrapRequest() override { return rt::Value::object({{"k", _remoteKey}, {"V", 1}}); }
    void bootstrap(const rt::Value& response) override;

protected:
    std::string mapKey(const std::string& key, Access) override;  // replaces dotted keys by four hex digits
    void didChange() override { scheduleFlush(_flushDelay); }

private:
    enum class Next { Nothing, Ping, Confirmation, Changes, Everything };

    void scheduleFlush(int delay);
    void schedule(Next, int delay);
    void sendNext();
    void onAnswer(const RequestResult&, rt::Value sent);

    Environment& _environment;
    Connection& _connection;
    const rt::Value _remoteKey;
    rt::Value _agentId, _storeVersion;
    rt::Value _storePersisted;  // as the server last confirmed it
    int _pingPeriod = 0, _flushDelay = DEFAULT_FLUSH_DELAY, _confirmationDelay = DEFAULT_CONFIRMATION_DELAY;
    Next _next = Next::Nothing;
    rt::Handle _timer;
    bool _inFlight = false;
};

}  // namespace game::gs
