#include "services/gs/state/FileStore.h"

#include "data/Log.h"
#include "data/formats/Amf3.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("com.vantor.gs.store.FileStore");
constexpr int LOW_STORAGE_THRESHOLD_MULTIPLIER = 2;

void tell(const std::vector<AbstractStore::Written>& callbacks, bool success) {
    for (const auto& written : callbacks) {
        try {
            written(success);
        } catch (const std::exception& error) {
            LOG.error("Error in callback: %s", error.what());
        }
    }
}

}  // namespace

void FileStore::open(const Value& descriptor) {
    rt::Runtime& runtime = rt::runtime();
    _descriptor = descriptor;
    _files.emplace(runtime.storage(), descriptor["identifier"].toString());
    on(runtime.stage(), rt::DEACTIVATE, [this] { enterBackground(); });
    on(runtime.stage(), rt::EXITING, [this] { enterBackground(); });
    on(runtime.stage(), rt::ACTIVATE, [this] { enterForeground(); });

    initStore(takeOverUnfinished(), descriptor);
    if (!_dirty.empty() || _migrating) scheduleWrite(FLUSH_DELAY);
    if (runtime.inBackground()) enterBackground();
}

// Returns the values that an early version has left in its single file, and those that the last run could not
// finish writing.
AbstractStore::Values FileStore::takeOverUnfinished() {
    const Value legacy = _files->readLegacyStore();
    const auto [journal, damage, isNameless] = _files->readJournal();
    _migrating = legacy.isObject();
    if (damage) send(DAMAGED, *damage);

    Values values;
    for (const auto& [key, value] : legacy.members())
        if (loadValue(key).isAbsent()) values[key] = value;
    for (const auto& [key, value] : journal.members()) values[key] = value.isNull() ? Value() : value;
    for (const auto& [key, value] : values) _dirty[key];
    return values;
}

Value FileStore::loadValue(const std::string& key) {
    auto [value, damage, isNameless] = _files->read(key);
    if (damage) send(DAMAGED, *damage);
    if (isNameless) {
        _dirty[key];
        scheduleWrite(FLUSH_DELAY);
    }
    return value;
}

void FileStore::clearStore(Old old) {
    if (_writing.valid()) _writing.get();
    _dirty.clear();
    _beingWritten.clear();
    if (old == Old::Delete) return _files->deleteAll();
    _files->exchangeFor(_descriptor);
    for (const auto& [key, value] : takeOverUnfinished()) setValue(key, value);

    // Another device may have changed the server's copy meanwhile. So the game asks for it first, like a new
    // device, before it sends its own.
    const std::string state = "com.vantor.gs.state.LocalState";
    if (Value record = getValue(state); record.isObject()) {
        setValue(state, record.set({"d", "sv"}, nullptr));
        delValue("com.vantor.gs.state.DefaultStateManager");
        commit();  // the next start is not a return, and would no longer know that it has to ask
    }
}

void FileStore::didUpdateStore(const std::string& key, Written written) {
    auto& callbacks = _dirty[key];
    if (written) callbacks.push_back(std::move(written));
    if (_gathering || _deactivated) return;
    // While the game is in the background, each change is written at once. This is not necessary if
    // commitSoon has planned a write for the next turn of the main loop, which will include the change. But
    // if the game is quitting, there is no next turn.
    if (_inBackground && (!_urgent || rt::runtime().quitting())) return commit();

    const rt::Milliseconds now = rt::sinceStart();
    if (!_firstUnwritten) _firstUnwritten = now;
    if (now - *_firstUnwritten >= FLUSH_DELAY_MAX)
        LOG.debug("flush() has been called multiple times and flush delay has exceeded its max time");
    else if (!_urgent)
        scheduleWrite(FLUSH_DELAY);
}

void FileStore::enterBackground() {
    _inBackground = true;
    commit();
}

void FileStore::enterForeground() {
    _inBackground = false;
    if (_deactivated) commit();
}

void FileStore::commit() {
    if (!initialized() || _gathering) return;
    beginWrite();
    finishWrite();
    LOG.info("Forced committing changes to store files");
}

void FileStore::commitSoon() {
    if (!initialized() || _deactivated) return;
    _urgent = true;
    scheduleWrite(0);
}

void FileStore::scheduleWrite(rt::Milliseconds delay) {
    _writeTimer.end();
    _writeTimer.afterMs(delay, [this] {
        if (_writing.valid()) return scheduleWrite(0);
        beginWrite();
        awaitWrite();
    });
}

void FileStore::beginWrite() {
    finishWrite();
    _gathering = true;
    send(ABOUT_TO_WRITE);
    _gathering = _urgent = false;
    _writeTimer.end();
    _firstUnwritten.reset();
    if (_dirty.empty() && !_migrating) return;

    StoreFiles::Generation generation;
    std::uint64_t size = 0;
    for (const auto& [key, callbacks] : _dirty) {
        generation[key] = hasValue(key) ? rt::writeAmf3(getValue(key)) : "";
        size += generation[key].size();
    }
    _beingWritten = std::exchange(_dirty, {});
    _writing = std::async(std::launch::async, [files = *_files, generation, migrating = _migrating] {
        const StoreFiles::Outcome failure = files.write(generation);
        return failure || !migrating ? failure : files.markMigrated();
    });
    checkFreeSpace(size);
}

// With a virtual clock, the game waits for the disk, because threads do not run on that clock.
void FileStore::awaitWrite() {
    if (!_writing.valid()) return;
    const bool isDone = _writing.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    if (isDone || rt::runtime().time().isVirtual()) return finishWrite();
    _waiting.afterMs(0, [this] { awaitWrite(); });
}

void FileStore::finishWrite() {
    _waiting.end();
    if (!_writing.valid()) return;
    const StoreFiles::Outcome failure = _writing.get();
    const DirtyKeys keys = std::exchange(_beingWritten, {});
    if (failure) return onWriteFailed(*failure, keys);

    _migrating = false;
    if (std::exchange(_deactivated, false)) {
        LOG.warn("Store was reactivated");
        if (!_dirty.empty()) scheduleWrite(FLUSH_DELAY);
        send(REACTIVATED);
    }
    for (const auto& [key, callbacks] : keys) tell(callbacks, true);
}

void FileStore::onWriteFailed(const StoreFiles::Failure& failure, const DirtyKeys& keys) {
    for (const auto& [key, callbacks] : keys) {  // each callback is called again when a write succeeds
        auto& waiting = _dirty[key];
        waiting.insert(waiting.begin(), callbacks.begin(), callbacks.end());
    }
    scheduleWrite(RETRY_DELAY);
    noteError(failure.error);
    const bool isFirst = !std::exchange(_deactivated, true);
    send(STORAGE_FAILURE);
    if (isFirst) {
        _files->report("deactivating", failure);
        LOG.error("Store was deactivated");
        send(DEACTIVATED);
        for (const auto& [key, callbacks] : keys) tell(callbacks, false);
    }
}

void FileStore::checkFreeSpace(std::uint64_t needed) {
    const bool isLow = _files->freeSpace() <= needed * LOW_STORAGE_THRESHOLD_MULTIPLIER;
    if (std::exchange(_spaceIsLow, isLow) || !isLow) return;
    _files->report("StorageLow", {});
    send(STORAGE_LOW);
}

}  // namespace game
