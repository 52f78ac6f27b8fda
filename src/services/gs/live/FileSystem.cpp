#include "services/gs/live/FileSystem.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"

#include <filesystem>

namespace game::gs {
namespace {

constexpr Logger LOG = getLogger("com.vantor.gs.file.TarnwingFileSystem");
const Injectable<TarnwingFileSystem> CLASS{LOG.name()};

const rt::Folder& storage() {
    return rt::runtime().storage();
}

}  // namespace

bool TarnwingFileSystem::enabled() const {
    return PlatformUtils::isMobile();
}

std::int64_t TarnwingFileSystem::size() const {
    if (!enabled()) return 0;
    try {
        std::int64_t total = 0;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(storage().root()))
            if (entry.is_regular_file()) total += std::int64_t(entry.file_size());
        return total;
    } catch (const std::filesystem::filesystem_error& error) {
        LOG.error("Error fetching filesystem size", error);
        return 0;
    }
}

std::int64_t TarnwingFileSystem::spaceAvailable() const {
    return enabled() ? std::int64_t(storage().freeSpace()) - DISK_SPACE_MIN : 0;
}

bool TarnwingFileSystem::exists(std::string_view path) const {
    return enabled() && storage().exists(path);
}

void TarnwingFileSystem::del(std::string path, Done done) {
    const auto work = [folder = storage()](FileEvent& event) {
        if (!folder.exists(event.path)) return;
        std::error_code error;
        event.size = std::int64_t(std::filesystem::file_size(*folder.resolve(event.path), error));
        if (!error) error = folder.remove(event.path);
        if (error) event.error = error.message();
    };
    Operation operation{
        FileEvent::FILE_DELETE_SUCCESS, FileEvent::FILE_DELETE_FAILURE, {path}, std::move(done), work};
    if (enabled() && _waiting.empty() && !exists(path)) return answer(operation);
    start(std::move(operation));
}

void TarnwingFileSystem::read(std::string path, Done done) {
    const auto work = [folder = storage()](FileEvent& event) {
        std::optional<std::string> bytes = folder.read(event.path);
        if (!bytes) event.error = "The file cannot be read";
        event.data = std::move(bytes).value_or("");
        event.size = std::ssize(event.data);
    };
    start({FileEvent::FILE_READ_SUCCESS,
           FileEvent::FILE_READ_FAILURE,
           {std::move(path)},
           std::move(done),
           work});
}

void TarnwingFileSystem::write(std::string path, std::string bytes, Done done) {
    const auto work = [folder = storage()](FileEvent& event) {
        if (const std::error_code error = folder.write(event.path, event.data)) event.error = error.message();
        event.size = std::ssize(event.data);
    };
    start({FileEvent::FILE_WRITE_SUCCESS,
           FileEvent::FILE_WRITE_FAILURE,
           {std::move(path), std::move(bytes)},
           std::move(done),
           work});
}

void TarnwingFileSystem::start(Operation operation) {
    if (!enabled()) {
        operation.event = {.path = operation.event.path, .error = "FileSystem not enabled"};
        return answer(operation);
    }
    _waiting.push_back(std::move(operation));
    if (_waiting.size() == 1) advance();
}

// A thread takes real time, so a game with a virtual clock waits here until the disk is done.
void TarnwingFileSystem::advance() {
    if (!_running.valid())
        _running = std::async(std::launch::async, [work = _waiting.front().work,
                                                   event = std::move(_waiting.front().event)]() mutable {
            work(event);
            return event.error.empty() ? std::move(event)
                                       : FileEvent{.path = event.path, .error = event.error};
        });
    afterMs(0, [this] {
        const bool isDone = _running.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
        if (!isDone && !rt::runtime().time().isVirtual()) return advance();
        Operation finished = std::move(_waiting.front());
        finished.event = _running.get();
        _waiting.erase(_waiting.begin());
        if (!_waiting.empty()) advance();
        answer(finished);
    });
}

void TarnwingFileSystem::answer(const Operation& operation) {
    send(operation.event.error.empty() ? operation.success : operation.failure, operation.event);
    if (operation.done) operation.done(operation.event);
}

}  // namespace game::gs
