#include "services/gs/state/StateRecords.h"

namespace game::gs {

using rt::Value;

static Value textOrNull(const std::string& text) {
    return text.empty() ? Value(nullptr) : text;
}

void LocalState::recover(std::string_view, int, const Value& blob) {
    if (blob["s"].isObject()) state = blob["s"];
    socialId = blob["sid"].toString();
    stateVersion = blob["sv"].toString();
    isSocialIdDirty = true;
}

Value LocalState::persist(std::string_view) {
    return Value::object({{"sid", textOrNull(socialId)}, {"sv", textOrNull(stateVersion)}}).set("s", state);
}

void BaseState::recover(std::string_view, int, const Value& blob) {
    state = blob["bs"].isObject() ? blob["bs"] : Value::object();
    serverIsSocialConnected = blob["ssc"].toBool();
}

Value BaseState::persist(std::string_view) {
    return Value::object({{"bs", state}, {"ssc", serverIsSocialConnected}});
}

void ServerUpdateState::recover(std::string_view, int, const Value& blob) {
    sendFullUpdate = blob["sfu"].toBool();
    stateDataSending = blob["sds"].isArray() || blob["sds"].isObject() ? blob["sds"] : nullptr;
    requestCounter = std::uint32_t(blob["req"].toInt64());
}

Value ServerUpdateState::persist(std::string_view) {
    return Value::object({{"sfu", sendFullUpdate}, {"sds", stateDataSending}, {"req", requestCounter}});
}

}  // namespace game::gs
