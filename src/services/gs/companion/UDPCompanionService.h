// The developers' companion: a tool on the same network that finds running games, reads and changes their
// configuration, and shows their statistics.
//
// The companion works only in developers' builds, and only if the descriptor that is passed to GS::init names
// UDPCompanionService as the class for CompanionService (in "di", see core/Injector.h).
//
// The tool announces itself by a datagram, and the game replies with its version and device. A second
// datagram names an address to which the game should connect. The game refuses any address but the sender's.
// Everything else is sent over that connection.
#pragma once
#include "runtime/net/Sockets.h"
#include "services/gs/companion/CompanionMessages.h"
#include "services/gs/companion/CompanionMessagesNotifier.h"
#include "services/gs/core/MetricsService.h"
#include "services/gs/core/SystemServices.h"

namespace rt {
class DisplayObject;
}

namespace game::gs {

class DefaultConfiguration;

class CompanionService : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.companion.CompanionService";
};

struct NullCompanionService : CompanionService {};

// Sends TIMEOUT if no companion has connected within the descriptor's companion.timeout, in seconds.
class DefaultCompanionTimeoutService : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.companion.CompanionTimeoutService";
    static constexpr rt::Message<> TIMEOUT{"timeout"};
    static constexpr double DEFAULT_TIMEOUT = 60;

    explicit DefaultCompanionTimeoutService(Environment& environment) : _environment(environment) {}
    void cancelTimeout() { _timer.cancel(); }

private:
    void build() override;

    Environment& _environment;
    rt::Handle _timer;
};
using CompanionTimeoutService = DefaultCompanionTimeoutService;

class UDPCompanionService : public CompanionService, public PriorityService {
public:
    // The descriptor's companion.port may override this.
    static constexpr std::uint16_t VANTOR_COMPANION_PORT = 53'474;
    static constexpr rt::Message<rt::Value> BROADCAST_RECEIVE{"broadcastReceive"},
        DATA_RECEIVE{"dataReceive"};
    static constexpr rt::Message<> CONNECT{"connect"}, DISCONNECT{"disconnect"};

    UDPCompanionService(Environment& environment, SystemServices& system, DefaultConfiguration& configuration,
                        MetricsService& metrics, CompanionTimeoutService& timeout,
                        CompanionMessagesNotifier& notifier)
        : _environment(environment), _system(system), _configuration(configuration), _metrics(metrics),
          _timeout(timeout), _notifier(notifier) {}

    void send(const rt::Value& message);  // does nothing without a companion
    bool isConnected() const { return _connection.has_value(); }

private:
    using EventDispatcher::send;
    void build() override;
    void ending() override;
    void awaitAnnouncement();
    void poll();
    void onDatagram(const rt::Datagram&);
    void connectTo(const std::string& address, int port);
    void disconnect();
    void onFrame(const std::string& text);
    void onCommand(std::string_view command, const rt::Value& message);
    rt::Value manifest() const;
    void showBadge();

    Environment& _environment;
    SystemServices& _system;
    DefaultConfiguration& _configuration;
    MetricsService& _metrics;
    CompanionTimeoutService& _timeout;
    CompanionMessagesNotifier& _notifier;

    std::uint16_t _port = VANTOR_COMPANION_PORT;
    rt::UdpSocket _discovery;
    rt::Handle _silence;
    int _timesSilent = 0;
    std::optional<rt::TcpConnection> _connection;
    SocketDataReader _reader;
    rt::Weak<rt::DisplayObject> _badge;
};

}  // namespace game::gs
