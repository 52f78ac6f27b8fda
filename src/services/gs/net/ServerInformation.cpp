#include "services/gs/net/ServerInformation.h"

#include "services/Singleton.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"

namespace game::gs {

using rt::Value;

static const Injectable<ServerInformationService, Mandatory, OOBManager> CLASS{
    "com.vantor.gs.services.ServerInformationService"};

void ServerInformationService::build() {
    _handle = _persistence.registerObject(*this);
    _oob.registerSource("i", *this);
}

Value ServerInformationService::getMap() const {
    Value map = Value::object();
    if (_data["clientId"].toBool()) map.set("clientId", _data["clientId"]);
    for (const auto& [name, value] : cohort().members()) map.set(name, value);
    if (_data["installTs"].toBool()) map.set("installTs", _data["installTs"]);
    return map;
}

Value ServerInformationService::oobBuildRequest() {
    if (_bootstrap) return Value::object({{"force", true}});
    return _version != _acknowledged ? Value::object({{"a", _version}}) : Value();
}

void ServerInformationService::oobProcessResponse(const Value& part) {
    if (!part["d"].isObject()) {
        _acknowledged = _version;
        return;
    }
    _data = part["d"];
    _version = part["v"].toInt();
    _bootstrap = false;
    _persistence.persist(*this);
}

void ServerInformationService::recover(std::string_view, int, const Value& blob) {
    _data = blob["d"];
    _acknowledged = blob["a"].toInt(-1);
    _version = blob["v"].toInt(-1);
}

Value ServerInformationService::persist(std::string_view) {
    return Value::object({{"a", _acknowledged}, {"v", _version}}).set("d", _data);
}

std::string playerAlias() {
    const GS& client = Singleton::gs();
    return client.isInitialized() ? client.services().get<ServerInformation>().alias() : "";
}

}  // namespace game::gs
