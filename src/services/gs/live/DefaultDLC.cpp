#include "services/gs/live/DefaultDLC.h"

#include "data/formats/Json.h"
#include "services/gs/core/Logger.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.dlc.DefaultDLC");
const Injectable<DefaultDLC, Environment, Connection, Configuration> CLASS{LOG.name()};

constexpr int DEFAULT_CHECK_TIMEOUT = 5000;

constexpr std::pair<rt::Message<Value>, rt::Message<DLCEvent>> TRANSLATIONS[] = {
    {{"event_dlc_init_error"}, DLCEvent::INIT_ERROR},
    {{"event_dlc_manifest_ready"}, DLCEvent::MANIFEST_READY},
    {{"event_dlc_manifest_error"}, DLCEvent::MANIFEST_ERROR},
    {{"event_dlc_file_ready"}, DLCEvent::FILE_READY},
    {{"event_dlc_file_error"}, DLCEvent::FILE_ERROR},
    {{"event_dlc_finished"}, DLCEvent::DLC_FINISHED}};

}  // namespace

DefaultDLC::DefaultDLC(Environment& environment, Connection& connection, Configuration& configuration)
    : _connection(connection), _configuration(configuration),
      _checkTimeout(environment.startupInfo()["timeout"].toInt(DEFAULT_CHECK_TIMEOUT)) {}

void DefaultDLC::build() {
    EventDispatcher::build();
    if (!_native.events()) return LOG.debug("DefaultDLC: dlc not available");
    for (const auto& [native, own] : TRANSLATIONS)
        on(*_native.events(), native, [this, own = own](const Value& event) {
            send(own, {event["relativePath"].toString(), event["absolutePath"].toString(),
                       event["errorMessage"].toString(), event["errorCode"].toInt(DLCEvent::GENERAL_ERROR),
                       event["id"].toString(DEFAULT_PACK)});
        });
    on(_configuration, rt::CHANGE, [this] { _givenManifests = {}; });
}

void DefaultDLC::start(std::string dlcId, Value manifest, int priority, Update update) {
    if (!_native.isAvailable()) return;
    if (dlcId.empty()) dlcId = DEFAULT_PACK;
    LOG.debug("DLC.start: id=%s manifest=%s priority=%s", dlcId, manifest, priority);
    const auto onChecked = [=, this](const RequestResult& result) {
        if (!result.success) return reportUnreachable(dlcId, result);
        LOG.debug("DLC.start callback: Success");
        _native.call("start",
                     {dlcId, rt::toJson(settingsFor(dlcId, manifest)), priority, update == Update::Force});
    };
    _connection.post("nop", Value::object(), guarded(onChecked), {.timeout = _checkTimeout});
}

Value DefaultDLC::settingsFor(const std::string& dlcId, const Value& manifest) {
    const Value& all = _configuration.data()["__gs"]["dlc"];
    Value settings = all.has(dlcId) ? all[dlcId] : all;
    if (_givenManifests.has(dlcId)) settings.set("manifest", _givenManifests[dlcId]);
    if (manifest.isNothing()) return settings;
    if (settings.has("manifest")) {
        LOG.warn("manifest already exists. Can't override for dlcID: %s", dlcId);
        return settings;
    }
    if (settings.isObject()) _givenManifests.set(dlcId, manifest);
    return settings.set("manifest", manifest);
}

void DefaultDLC::reportUnreachable(const std::string& dlcId, const RequestResult& result) {
    std::string message = result.error.empty() ? "null" : result.error;
    if (result.timeout) {
        message = sprintf("request timeout (client timeout set to %sms)", _checkTimeout);
        LOG.info("DLC.start callback: nop request: %s", message);
    } else {
        LOG.error("DLC.start callback: Error from nop: %s", message);
    }
    send(DLCEvent::INIT_ERROR,
         {.errorMessage = "Connection error: " + message,
          .errorCode = result.timeout ? DLCEvent::TIMEOUT_ERROR : DLCEvent::CONNECTION_ERROR,
          .dlcId = dlcId});
}

std::string DefaultDLC::resolvePath(std::string_view filename, Prefer prefer) const {
    return _native.call("resolvePath", {filename, prefer == Prefer::Downloaded}).toString();
}

Value DefaultDLC::getDirectoryListing(std::string_view dirName) const {
    const Value listing = _native.call("getDirectoryListing", {dirName});
    return listing.isArray() ? listing : Value::array();
}

void DefaultDLC::setFileDownloadPriority(std::string_view filename, int priority, std::string_view dlcId) {
    _native.call("setFileDownloadPriority", {filename, priority, dlcId});
}

void DefaultDLC::fetchManifest(std::string_view dlcId) {
    _native.call("fetchManifest", {dlcId});
}

}  // namespace game::gs
