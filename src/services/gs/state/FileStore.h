// When a save is written
//
// A second after the last change, and at most six after the first; at once while the game is in the
// background or ending. All that has changed is written together (see StoreFiles.h), on a thread of its own,
// so that a slow disk never costs the player a frame. A write that fails loses nothing: the values stay in
// memory, play goes on, and the store tries again every few seconds until the disk lets it.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/gs/state/StoreFiles.h"

#include <future>

namespace game {

class FileStore : public AbstractStore {
public:
    static constexpr rt::Milliseconds FLUSH_DELAY = 1000;
    static constexpr rt::Milliseconds FLUSH_DELAY_MAX = 5000;  // later changes no longer put the write off
    static constexpr rt::Milliseconds RETRY_DELAY = 5000;

    using AbstractStore::AbstractStore;
    void open(const rt::Value& descriptor) override;  // in the runtime's storage folder

    void commit() override;
    void commitSoon() override;  // begins on the next turn, and does not wait for the disk
    bool isSaved() const { return _dirty.empty() && !_writing.valid(); }

protected:
    rt::Value loadValue(const std::string& key) override;
    void didUpdateStore(const std::string& key, Written) override;
    void clearStore(Old) override;

private:
    using DirtyKeys = std::map<std::string, std::vector<Written>>;

    Values takeOverUnfinished();
    void enterBackground();
    void enterForeground();

    void scheduleWrite(rt::Milliseconds delay);
    void beginWrite();
    void awaitWrite();
    void finishWrite();
    void onWriteFailed(const StoreFiles::Failure&, const DirtyKeys&);
    void checkFreeSpace(std::uint64_t needed);

    std::optional<StoreFiles> _files;
    DirtyKeys _dirty, _beingWritten;
    std::future<StoreFiles::Outcome> _writing;
    std::optional<rt::Milliseconds> _firstUnwritten;
    rt::Scope _writeTimer{*this}, _waiting{*this};
    bool _urgent = false, _gathering = false, _inBackground = false;
    bool _deactivated = false, _spaceIsLow = false, _migrating = false;
};

}  // namespace game
