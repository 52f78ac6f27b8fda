#pragma once
#include "runtime/core/EventDispatcher.h"

#include <future>

namespace game::gs {

struct FileEvent {
    static constexpr rt::Message<FileEvent> FILE_READ_SUCCESS{"gsFileReadSuccess"};
    static constexpr rt::Message<FileEvent> FILE_READ_FAILURE{"gsFileReadFailure"};
    static constexpr rt::Message<FileEvent> FILE_WRITE_SUCCESS{"gsFileWriteSuccess"};
    static constexpr rt::Message<FileEvent> FILE_WRITE_FAILURE{"gsFileWriteFailure"};
    static constexpr rt::Message<FileEvent> FILE_DELETE_SUCCESS{"gsFileDeleteSuccess"};
    static constexpr rt::Message<FileEvent> FILE_DELETE_FAILURE{"gsFileDeleteFailure"};

    std::string path;
    std::string data;  // the bytes that were read or written
    std::int64_t size = 0;
    std::string error;  // empty for a success
};

// Reads and writes files in the storage folder without delaying a frame. The operations run one after the
// other on a thread. Each ends with a FileEvent, which is also passed to the caller's `done`.
class TarnwingFileSystem : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.file.FileSystem";
    static constexpr std::int64_t DISK_SPACE_MIN = 100'000'000;  // bytes; `spaceAvailable` subtracts them
    using Done = rt::Function<void(const FileEvent&)>;

    bool enabled() const;  // false on the web
    std::int64_t size() const;
    std::int64_t spaceAvailable() const;
    bool exists(std::string_view path) const;

    void del(std::string path, Done = {});
    void read(std::string path, Done = {});
    void write(std::string path, std::string bytes, Done = {});

private:
    struct Operation {
        rt::Message<FileEvent> success, failure;
        FileEvent event;
        Done done;
        std::function<void(FileEvent&)> work;
    };

    void start(Operation);
    void advance();
    void answer(const Operation&);

    std::vector<Operation> _waiting;
    std::future<FileEvent> _running;  // the first operation in `_waiting`
};
using FileSystem = TarnwingFileSystem;

}  // namespace game::gs
