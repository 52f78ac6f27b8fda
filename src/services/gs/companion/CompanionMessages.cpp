#include "services/gs/companion/CompanionMessages.h"

#include "data/formats/Json.h"

namespace game::gs {

using rt::Value;

static constexpr std::size_t PREFIX = 4;

static std::size_t lengthIn(std::string_view bytes) {
    std::size_t length = 0;
    for (const char byte : bytes.substr(0, PREFIX)) length = length << 8 | std::uint8_t(byte);
    return length;
}

bool CompanionUtils::isSigned(const Value& message) {
    return message[BROADCAST_SIGNATURE_KEY] == BROADCAST_SIGNATURE;
}

bool CompanionUtils::isAnnouncement(const Value& message) {
    return message["id"] == COMPANION_MSG_ANNOUNCE;
}

Value CompanionUtils::getConfigFromKeyPaths(const Value& config, const Value& keyPaths) {
    Value selected = Value::object();
    for (const auto& [key, paths] : keyPaths.members())
        if (config.has(key))
            selected.set({key}, paths.isNumber() ? config[key] : getConfigFromKeyPaths(config[key], paths));
    return selected;
}

std::string CompanionUtils::frameOf(const Value& message) {
    const std::string text = rt::toJson(message);
    std::string frame;
    for (int shift = 24; shift >= 0; shift -= 8) frame.push_back(char(text.size() >> shift & 0xff));
    return frame + text;
}

bool SocketDataReader::read(std::string_view bytes, const Complete& complete) {
    _bytes.append(bytes);
    while (_bytes.size() >= PREFIX) {
        const std::size_t length = lengthIn(_bytes);
        if (length > LONGEST_FRAME) return false;
        if (_bytes.size() < PREFIX + length) break;
        const std::string text = _bytes.substr(PREFIX, length);
        _bytes.erase(0, PREFIX + length);
        if (!text.empty()) complete(text);
    }
    return true;
}

}  // namespace game::gs
