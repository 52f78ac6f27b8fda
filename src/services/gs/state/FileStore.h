// When a save is written
//
// The store writes a second after the last change, and at most six seconds after the first. In the
// background, or when the game ends, it writes at once. All changes are written together (see StoreFiles.h),
// on a separate thread, so that a slow disk never delays a frame. If a write fails, nothing is lost: the
// values stay in memory, the game continues, and the store tries again every few seconds until it succeeds.
//
// Each server has a store of its own. If the game starts for another one, it returns to the store that it had
// there, and the present one is set aside.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/gs/state/StoreFiles.h"

#include <future>

namespace game {

class FileStore : public AbstractStore {
public:
    static constexpr rt::Milliseconds FLUSH_DELAY = 1000;
    static constexpr rt::Milliseconds FLUSH_DELAY_MAX = 5000;  // from then on, no change postpones the write
    static constexpr rt::Milliseconds RETRY_DELAY = 5000;

    using AbstractStore::AbstractStore;
    void open(const rt::Value& descriptor) override;  // in the runtime's storage folder

    void commit() override;
    void commitSoon() override;  // on the next turn of the main loop; does not wait for the disk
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

    rt::Value _descriptor;
    std::optional<StoreFiles> _files;
    DirtyKeys _dirty, _beingWritten;
    std::future<StoreFiles::Outcome> _writing;
    std::optional<rt::Milliseconds> _firstUnwritten;
    rt::Scope _writeTimer{*this}, _waiting{*this};
    bool _urgent = false, _gathering = false, _inBackground = false;
    bool _deactivated = false, _spaceIsLow = false, _migrating = false;
};

}  // namespace game
