// Content that is downloaded after the installation
//
// The phone's downloader fetches bundles, checks and stores their files, and knows where each file is.
// Through this class the game calls the downloader; DLCManager decides what to fetch. To read a file,
// wherever it came from, use `findContent` or `listContent` (AssetSources.h), which work even if the
// downloader fails.
#pragma once
#include "data/Record.h"
#include "services/device/bridge/NativeLibrary.h"

namespace game {

namespace DLCErrorCodes {
constexpr int ALREADY_STARTED_ERROR = -2, CONFIG_ERROR = -3, METADATA_ERROR = -4;
constexpr int MANIFEST_MISSING_ERROR = -5, MANIFEST_IO_ERROR = -6, MANIFEST_JSON_ERROR = -7;
constexpr int NO_SPACE_ERROR = -8, NO_CONTEXT_ERROR = -9, NO_WIFI_ERROR = -10, NOT_STARTED_ERROR = -11;
constexpr int CHECKSUM_ERROR = -12, FILE_NOT_FOUND_ERROR = -13;
}  // namespace DLCErrorCodes

namespace DLCPriority {  // lower values download first
constexpr int PRIORITY_LOW = 5, PRIORITY_MEDIUM = 0, PRIORITY_HIGH = -5;
}

// Listen with `on(DLC::instance(), DLCFileEvent::EVENT_FILE_READY, ...)`. If the phone's downloader (the
// native extension EXTENSION_ID) is missing, no event is ever sent, and every file comes from the package. A
// call that fails throws a NativeError.
class DLC : public NativeLibrary {
public:
    static constexpr rt::Name NAME = "DLC";
    static constexpr std::string_view EXTENSION_ID = "com.vantor.dlc", DEFAULT_ID = "default";
    using Text = std::string_view;

    struct Event {
        static constexpr rt::Message<Event> EVENT_INIT_ERROR{"event_dlc_init_error"};
        static constexpr rt::Message<Event> EVENT_DLC_FINISHED{"event_dlc_finished"};

        std::string errorMessage;
        int errorCode = -1;
        std::string id;
        rt::Value data;

        static const rt::FieldList& fields();
    };

    struct FileEvent : Event {
        static constexpr rt::Message<FileEvent> EVENT_MANIFEST_READY{"event_dlc_manifest_ready"};
        static constexpr rt::Message<FileEvent> EVENT_MANIFEST_ERROR{"event_dlc_manifest_error"};
        static constexpr rt::Message<FileEvent> EVENT_FILE_READY{"event_dlc_file_ready"};
        static constexpr rt::Message<FileEvent> EVENT_FILE_ERROR{"event_dlc_file_error"};

        std::string relativePath, absolutePath;

        static const rt::FieldList& fields();
    };

    enum class Update { IfNeeded, Force };
    enum class Prefer { Packaged, Downloaded };

    DLC() : NativeLibrary(EXTENSION_ID, "DLC") {}
    static DLC& instance();
    static void init() {}

    static void start(Text dlcId = {}, Text configJSON = {}, int priority = 1,
                      Update forceUpdate = Update::IfNeeded);
    static void fetchManifest(Text dlcId = {});
    static void setFileDownloadPriority(Text filename, int priority, Text dlcId = DEFAULT_ID);

    // Both return sources that AssetManager can load.
    static std::optional<std::string> resolvePath(Text filename, Prefer dlcPriority = Prefer::Packaged);
    static std::vector<std::string> getDirectoryListing(Text dirName);

private:
    Methods nativeMethods() override;
    Method eventOf(std::vector<const char*> members);
};

using DLCEvent = DLC::Event;
using DLCFileEvent = DLC::FileEvent;

}  // namespace game
