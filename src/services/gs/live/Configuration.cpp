#include "services/gs/live/Configuration.h"

#include "data/DataUtils.h"
#include "data/OverlayUtils.h"
#include "services/gs/companion/CompanionMessagesNotifier.h"
#include "services/gs/core/Logger.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.configuration.DefaultConfiguration");
static const Injectable<DefaultConfiguration, Environment, DeviceOnly, OOBManager, CompanionMessagesNotifier>
    CLASS{LOG.name()};

void DefaultConfiguration::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
    _oob.registerSource("c", *this);
    for (const auto& type : {CompanionMessagesNotifier::UPDATE, CompanionMessagesNotifier::RESET})
        on(_companion, type, [this, type](const Value& data) { onCompanionDataReceived(type.name, data); });
    if (_config.isObject()) return;

    const Value& first = _environment.startupInfo()["config0"];
    if (!first.isNothing() && !first.isObject())
        throw APIError("Invalid config0: Expected Object, got %s", rt::DataUtils::typeName(first));
    _config = first.isObject() ? first : Value::object();
    _persistence.persist(*this);
}

void DefaultConfiguration::setOverlay(Value overlay, Earlier earlier) {
    _overlay = std::move(overlay);
    if (earlier == Earlier::Go || _overlaid.isAbsent()) _overlaid = _config;
    _overlaid = rt::OverlayUtils::apply(std::move(_overlaid), _overlay);
    send(rt::CHANGE);
}

void DefaultConfiguration::onCompanionDataReceived(std::string_view messageType, const Value& message) {
    if (messageType == "reset" && !_overlay.isNothing()) setOverlay(nullptr);
    if (messageType != "update" || message["overlay"].isNothing()) return;
    setOverlay(message["overlay"]);
    if (!message["modifyConfig"].toBool()) return;
    _config = _overlaid;
    _persistence.persist(*this);
}

Value DefaultConfiguration::oobBuildRequest() {
    _stateWasSent = true;
    if (updatesDisabled()) return Value::object({{"cmd", "ign"}});
    switch (_state) {
    case OOB_ACK: return Value::object({{"a", _version}});
    case OOB_REQUEST_FULL: return Value::object({{"cmd", "sfc"}});
    case OOB_BOOTSTRAP: return Value::object({{"cmd", "bsp"}});
    default: return {};
    }
}

void DefaultConfiguration::oobProcessResponse(const Value& part) {
    if (updatesDisabled()) return;
    if (_stateWasSent) _state = OOB_IDLE;
    if (part.has("l")) setLabels(part["l"]);

    if (part.has("d"))
        takeDelta(part);
    else if (part["c"].isObject())
        take(part["c"], part["v"].toInt());
    else if (part["a"] == _version)
        _state = OOB_IDLE;
    _persistence.persist(*this);
}

void DefaultConfiguration::setLabels(const Value& labels) {
    _labels.clear();
    for (const Value& label : labels.elements())
        if (!label.isNothing()) _labels.push_back(label.toString());
}

void DefaultConfiguration::takeDelta(const Value& part) {
    if (part["v"] == _version) return tellServer(OOB_ACK);
    if (part["b"] != _version) return tellServer(OOB_REQUEST_FULL);
    try {
        take(rt::DataUtils::applyDelta(_config, part["d"]), part["v"].toInt());
    } catch (const rt::DataError& error) {
        LOG.error("The configuration's delta does not apply: %s", error.what());
        tellServer(OOB_REQUEST_FULL);
    }
}

// Several responses may bring the same new configuration. Only the first of them sends rt::CHANGE.
void DefaultConfiguration::take(Value config, int version) {
    tellServer(OOB_ACK);
    if (version == _version && config == _config) return;
    _config = std::move(config);
    _version = version;
    setOverlay(_overlay, Earlier::Go);
}

void DefaultConfiguration::tellServer(OOBState state) {
    _state = state;
    _stateWasSent = false;
}

void DefaultConfiguration::recover(std::string_view, int storedVersion, const Value& blob) {
    if (storedVersion < 1 || !blob["config"].isObject()) return;
    _config = blob["config"];
    _version = blob["version"].toInt();
    _state = _version == 0 ? OOB_BOOTSTRAP
                           : OOBState(std::clamp<int>(blob["oob"].toInt(), OOB_IDLE, OOB_BOOTSTRAP));
    setLabels(blob["labels"]);
}

Value DefaultConfiguration::persist(std::string_view) {
    return Value::object({{"version", _version},
                          {"config", _config},
                          {"oob", int(_version == 0 ? OOB_BOOTSTRAP : _state)},
                          {"labels", rt::writeRecord(_labels)}});
}

}  // namespace game::gs
