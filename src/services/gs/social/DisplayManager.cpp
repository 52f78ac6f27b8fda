#include "services/gs/social/DisplayManager.h"

#include "services/gs/GS.h"

namespace game::gs {

using rt::Value;

static const Injectable<AsyncOpDisplayManager, AsyncOpManager, SystemServices, ServerInformation,
                        StateManager, DeviceOnly>
    CLASS{"com.vantor.gs.display.AsyncOpDisplayManager"};

constexpr std::string_view MADE_UP = "vantor", ALIAS = "alias";

void AsyncOpDisplayManager::build() {
    EventDispatcher::build();
    _handle = _persistence.registerObject(*this);
    for (const auto& change : {GSEvent::SOCIAL_CONNECT, GSEvent::SOCIAL_DISCONNECT})
        on(_state, change, [this] { refreshDisplay([](const Value&) {}, [](const APIError&) {}); });
}

void AsyncOpDisplayManager::recover(std::string_view, int, const Value& blob) {
    _profile = Value::object();
    for (const char* part : {"n", "i", "d"})
        if (blob[part].toBool()) _profile.set(part, blob[part]);
}

// Other players see this name. So if the player has none, it is made from their public alias. Early versions
// made it from the secret client id, and the server may still send such a name, which is replaced.
std::string AsyncOpDisplayManager::displayName() const {
    const std::string name = _profile["n"].toString(), alias = _server.alias();
    if (!name.empty() && !name.starts_with(MADE_UP)) return name;
    return alias.starts_with(ALIAS) ? std::string(MADE_UP) + alias.substr(ALIAS.size()) : "";
}

std::string AsyncOpDisplayManager::displayImage() const {
    return _profile["i"].toString(std::string(GS::HOME).append("vantor/avatar/default.png"));
}

void AsyncOpDisplayManager::change(const std::string& operation, Value params, Success success,
                                   Failure failure) {
    AsyncOpHelper(_operations, std::move(success), std::move(failure), _system)
        .asyncOp(operation, std::move(params), [this](const Value& profile) {
            if (!profile.isObject()) throw APIError("That is no profile");
            recover({}, 0, profile);
            _persistence.persist(*this);
            send(DisplayEvent::DISPLAY_CHANGE);
            return profile;
        });
}

void AsyncOpDisplayManager::refreshDisplay(Success success, Failure failure) {
    change("id.refresh", {}, success, failure);
}

void AsyncOpDisplayManager::changeDisplayName(std::string_view name, Success success, Failure failure) {
    change("id.name", Value::object({{"n", name}}), success, failure);
}

void AsyncOpDisplayManager::changeDisplayImage(std::string_view url, Success success, Failure failure) {
    change("id.image", Value::object({{"i", url}}), success, failure);
}

void AsyncOpDisplayManager::changeDisplayData(Value data, Success success, Failure failure) {
    change("id.data", Value().set("d", data), success, failure);
}

void AsyncOpDisplayManager::changeDisplay(std::string_view name, std::string_view url, Value data,
                                          Success success, Failure failure) {
    change("id.setDisplay", Value::object({{"n", name}, {"i", url}}).set("d", data), success, failure);
}

void AsyncOpDisplayManager::getDisplayInfo(const std::vector<std::string>& ids, Success success,
                                           Failure failure) {
    const AsyncOpHelper helper(_operations, std::move(success), std::move(failure), _system);
    if (ids.empty()) return helper.callSuccess(Value::object({{"info", Value::object()}}));
    helper.asyncOp("id.display", Value::object({{"ids", rt::writeRecord(ids)}}),
                   [](const Value& answer) { return Value().set("info", answer["d"]); });
}

}  // namespace game::gs
