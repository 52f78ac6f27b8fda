// The messages between the game and the developers' companion (see UDPCompanionService.h). They are JSON
// objects, each preceded by its length (four bytes, the highest first). Every message has an "id", and the
// companion's datagrams also have a "signature".
#pragma once
#include "data/Value.h"

#include <functional>

namespace game::gs {

namespace CompanionCommand {
constexpr std::string_view READ_CONFIGURATION = "readConfiguration", CONFIGURATION = "configuration";
constexpr std::string_view UPDATE_CONFIGURATION = "update", RESET_CONFIGURATION = "reset";
constexpr std::string_view READ_METRICS = "readMetrics", METRICS = "metrics", SHOW_STATS = "showStats";
constexpr std::string_view CONNECT = "connect", PING = "ping", PONG = "pong";
}  // namespace CompanionCommand

namespace CompanionUtils {

constexpr std::string_view BROADCAST_SIGNATURE_KEY = "signature", BROADCAST_SIGNATURE = "companion";
constexpr std::string_view COMPANION_MSG_ANNOUNCE = "companion";

bool isSigned(const rt::Value& message);
bool isAnnouncement(const rt::Value& message);

// Returns the parts of a configuration that an object such as {"levels": 1, "store": {"items": 1}} names.
rt::Value getConfigFromKeyPaths(const rt::Value& config, const rt::Value& keyPaths);

std::string frameOf(const rt::Value& message);

}  // namespace CompanionUtils

// Splits a stream into its messages.
class SocketDataReader {
public:
    static constexpr std::size_t LONGEST_FRAME = 16 << 20;
    using Complete = std::function<void(const std::string& text)>;

    bool read(std::string_view bytes, const Complete&);  // false if the stream is corrupt
    void reset() { _bytes.clear(); }

private:
    std::string _bytes;
};

}  // namespace game::gs
