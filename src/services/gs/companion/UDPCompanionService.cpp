#include "services/gs/companion/UDPCompanionService.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/text/StatsBox.h"
#include "runtime/text/TextField.h"
#include "services/BuildConfig.h"
#include "services/Singleton.h"
#include "services/gs/core/Logger.h"
#include "services/gs/live/Configuration.h"

namespace game::gs {

using rt::Value;

static constexpr Logger LOG = getLogger("com.vantor.gs.companion.UDPCompanionService");
static constexpr int POLL_MS = 50, SILENCE_MS = 5000, MAX_RETRY = 3;

static const Injectable<NullCompanionService> OFF{"com.vantor.gs.companion.NullCompanionService"};
static const Injectable<UDPCompanionService, Environment, SystemServices, DefaultConfiguration,
                        MetricsService, CompanionTimeoutService, CompanionMessagesNotifier>
    LINK{LOG.name()};
static const Injectable<DefaultCompanionTimeoutService, Environment> TIMEOUT{
    "com.vantor.gs.companion.DefaultCompanionTimeoutService"};
static const Injectable<DefaultCompanionMessagesNotifier> NOTIFIER{
    "com.vantor.gs.companion.DefaultCompanionMessagesNotifier"};

void DefaultCompanionTimeoutService::build() {
    EventDispatcher::build();
    const double seconds = _environment.startupInfo()["companion"]["timeout"].toDouble();
    _timer = afterMs(rt::Milliseconds((seconds > 0 ? seconds : DEFAULT_TIMEOUT) * 1000),
                     [this] { send(TIMEOUT); });
}

// ---- discovery ----

void UDPCompanionService::build() {
    CompanionService::build();
    if (!Singleton::buildConfig().LEVEL_MAP_DEV_MODE_BUTTON)
        return LOG.warn("The companion link stays closed: this is no developers' build");
    _port = std::uint16_t(_environment.startupInfo()["companion"]["port"].toInt(VANTOR_COMPANION_PORT));
    if (!_discovery.listen(_port)) return LOG.warn("Error binding UDP socket");
    on(_system, SystemEvent::EXITING, [this] {
        _discovery.close();
        _silence.cancel();
    });
    awaitAnnouncement();
    everyMs(POLL_MS, [this] { poll(); });
}

// If no tool is found, that is only logged, at most three times.
void UDPCompanionService::awaitAnnouncement() {
    _silence.cancel();
    if (_timesSilent == MAX_RETRY) return;
    _silence = everyMs(SILENCE_MS, [this] {
        LOG.info("Broadcast receiver timeout");
        if (++_timesSilent == MAX_RETRY) _silence.cancel();
    });
}

void UDPCompanionService::ending() {
    if (_connection) disconnect();
    CompanionService::ending();
}

void UDPCompanionService::poll() {
    while (_discovery.isOpen()) {
        const std::optional<rt::Datagram> datagram = _discovery.receive();
        if (!datagram) break;
        onDatagram(*datagram);
    }
    if (!_connection) return;
    const bool isSound =
        _reader.read(_connection->exchange(), [this](const std::string& text) { onFrame(text); });
    if (!isSound) LOG.warn("Error receiving client socket data");
    if (_connection && (!isSound || !_connection->isOpen())) disconnect();
}

void UDPCompanionService::onDatagram(const rt::Datagram& datagram) {
    Value message;
    try {
        SocketDataReader().read(datagram.bytes,
                                [&message](const std::string& text) { message = rt::parseJson(text); });
    } catch (const rt::LoadError& error) {
        return LOG.warn("Error receiving data on UDP socket", error);
    }
    if (!CompanionUtils::isSigned(message)) return;
    if (CompanionUtils::isAnnouncement(message)) {
        awaitAnnouncement();
        if (!rt::UdpSocket::send(datagram.sender, _port, CompanionUtils::frameOf(manifest())))
            LOG.warn("Error sending data on UDP socket");
    }
    if (message["id"] == CompanionCommand::CONNECT) {
        if (message["ip"] == datagram.sender)
            connectTo(datagram.sender, message["port"].toInt());
        else
            LOG.warn("%s wants the game to connect to somebody else", datagram.sender);
    }
    send(BROADCAST_RECEIVE, message);
}

// The client id is the player's secret, so it is not sent.
Value UDPCompanionService::manifest() const {
    return Value::object({{"id", "gs"},
                          {"gameId", _environment.startupInfo()["gameId"]},
                          {"version", _system.appVersion},
                          {"device", _system.deviceIdentifier},
                          {"deviceModel", _system.deviceModel},
                          {"clientId", nullptr}});
}

// ---- the connection ----

void UDPCompanionService::connectTo(const std::string& address, int port) {
    if (_connection) disconnect();
    _timeout.cancelTimeout();
    _metrics.start();
    _connection.emplace(address, std::uint16_t(port));
    showBadge();
    send(CONNECT);
}

void UDPCompanionService::disconnect() {
    _reader.reset();
    _connection.reset();
    _metrics.stop();
    _metrics.clear();
    std::exchange(_badge, nullptr).with([](rt::DisplayObject& badge) { badge.removeFromParent(); });
    send(DISCONNECT);
}

void UDPCompanionService::send(const Value& message) {
    if (_connection) _connection->write(CompanionUtils::frameOf(message));
}

void UDPCompanionService::onFrame(const std::string& text) {
    try {
        const Value message = rt::parseJson(text);
        if (message["id"].text().empty()) return;
        _notifier.notify(message["id"].text(), message);
        onCommand(message["id"].text(), message);
        send(DATA_RECEIVE, message);
    } catch (const rt::LoadError& error) {
        LOG.warn("Error processing client socket data", error);
    }
}

void UDPCompanionService::onCommand(std::string_view command, const Value& message) {
    using namespace CompanionCommand;
    const auto reply = [this](std::string_view id) { return Value::object({{"id", id}}); };
    if (command == READ_CONFIGURATION || command == RESET_CONFIGURATION) {
        const Value& all = _configuration.data();
        const bool wantsParts = message["keyPaths"].isObject();
        send(reply(CONFIGURATION)
                 .set("config",
                      wantsParts ? CompanionUtils::getConfigFromKeyPaths(all, message["keyPaths"]) : all));
    } else if (command == READ_METRICS) {
        send(reply(METRICS).set("metrics", _metrics.summary()));
    } else if (command == SHOW_STATS) {
        rt::StatsBox::remove();
        if (message["value"].toBool())
            rt::StatsBox::show(message["horizontalAlign"].text(), message["verticalAlign"].text());
    } else if (command == PING) {
        send(reply(PONG));
    } else if (command != UPDATE_CONFIGURATION) {
        LOG.warn("Unknown command %s", command);
    }
}

// Shows the device's id on green, on top of everything else.
void UDPCompanionService::showBadge() {
    constexpr float HEIGHT = 24;
    rt::Stage& stage = rt::runtime().stage();
    auto& badge = stage.add<rt::Container>();
    badge.setName("companionBadge");
    badge.setTouchable(false);
    auto text = rt::make<rt::TextField>(stage.stageWidth(), HEIGHT, _system.deviceIdentifier,
                                        rt::TextFormat{.size = 16, .color = 0, .hAlign = rt::HAlign::Right});
    const float width = std::min(text->textBounds().width + 8, stage.stageWidth());
    badge.add<rt::Quad>(width, HEIGHT, 0x00ff00u).setX(stage.stageWidth() - width);
    badge.addChild(text);
    _badge = badge;
}

}  // namespace game::gs
