#pragma once
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/live/Configuration.h"
#include "services/gs/net/Connection.h"

namespace game::gs {

struct DLCEvent {
    static constexpr rt::Message<DLCEvent> INIT_ERROR{"gsDLCInitError"};
    static constexpr rt::Message<DLCEvent> MANIFEST_READY{"gsDLCManifestReady"};
    static constexpr rt::Message<DLCEvent> MANIFEST_ERROR{"gsDLCManifestError"};
    static constexpr rt::Message<DLCEvent> FILE_READY{"gsDLCFileReady"};
    static constexpr rt::Message<DLCEvent> FILE_ERROR{"gsDLCFileError"};
    static constexpr rt::Message<DLCEvent> DLC_FINISHED{"gsDLCFinished"};

    enum Code {
        GENERAL_ERROR = -1,
        ALREADY_STARTED_ERROR = -2,
        CONFIG_ERROR = -3,
        METADATA_ERROR = -4,
        MANIFEST_MISSING_ERROR = -5,
        MANIFEST_IO_ERROR = -6,
        MANIFEST_JSON_ERROR = -7,
        NO_SPACE_ERROR = -8,
        NO_CONTEXT_ERROR = -9,
        NO_WIFI_ERROR = -10,
        NOT_STARTED_ERROR = -11,
        CHECKSUM_ERROR = -12,
        FILE_NOT_FOUND_ERROR = -13,
        CONNECTION_ERROR = -112,
        TIMEOUT_ERROR = -113,
    };

    std::string relativePath, absolutePath, errorMessage;
    int errorCode = GENERAL_ERROR;
    std::string dlcId = "default";
};

// Starts and observes downloads by the device's own downloader, once the backend has been reached. Without
// the downloader's extension it does nothing.
class DefaultDLC : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.dlc.DLC";
    static constexpr const char* NATIVE_DOWNLOADER = "com.vantor.dlc.DLC";
    static constexpr const char* DEFAULT_PACK = "default";

    enum class Update { IfNeeded, Force };
    enum class Prefer { Packaged, Downloaded };

    DefaultDLC(Environment&, Connection&, Configuration&);

    void start(std::string dlcId = {}, rt::Value manifest = {}, int priority = 1, Update = Update::IfNeeded);
    std::string resolvePath(std::string_view filename, Prefer = Prefer::Packaged) const;
    rt::Value getDirectoryListing(std::string_view dirName) const;
    void setFileDownloadPriority(std::string_view filename, int priority,
                                 std::string_view dlcId = DEFAULT_PACK);
    void fetchManifest(std::string_view dlcId = DEFAULT_PACK);

protected:
    void build() override;

private:
    rt::Value settingsFor(const std::string& dlcId, const rt::Value& manifest);
    void reportUnreachable(const std::string& dlcId, const RequestResult&);

    Connection& _connection;
    Configuration& _configuration;
    const NEXHandler _native{NATIVE_DOWNLOADER};
    const int _checkTimeout;
    rt::Value _givenManifests;  // pack -> the manifest first passed to `start`; later calls use it, too
};
using DLC = DefaultDLC;

}  // namespace game::gs
