// How requests are sent
//
// A request is one POST of JSON to <http.url><gameId>/<name>, gzipped unless it is short. The first requests
// of a run contain the device's credentials. The server responds with the client's id, and from then on this
// id alone identifies the client. If the server responds with 403, it no longer knows the id, and the client
// repeats the request with the credentials.
#pragma once
#include "services/gs/core/SystemServices.h"
#include "services/gs/net/Backend.h"
#include "services/gs/state/Persistence.h"

#include <map>

namespace rt {
struct HttpHeader;
struct HttpResponse;
}  // namespace rt

namespace game::gs {

// Remembers whether the last request reached the server. Sends a ConnectionStatusEvent when that changes, and
// for each response, because the game's own probe of the network may have failed meanwhile.
class ConnectionChecker : public rt::EventDispatcher {
public:
    enum class Notify { OnChange, Always };

    void performInitialCheck();
    void notifyStatusChange(bool connectionAvailable, Notify = Notify::OnChange);
    bool hasConnectivity() const { return _available; }

private:
    bool _available = false;
};

class HttpBackend : public Backend, private Persistable {
public:
    static constexpr std::size_t GZIP_MIN_LENGTH = 200;
    static constexpr std::size_t BAD_RESPONSE_TRIM_LENGTH = 150;
    static constexpr std::size_t LARGEST_REPLY = 4 << 20;
    static constexpr int DEEPEST_REPLY = 64;
    static constexpr rt::Milliseconds TRANSPORT_TIMEOUT = 30'000;

    HttpBackend(Environment&, SystemServices&, DeviceOnlyPersistence&);

    std::string clientId() const override { return _clientId; }
    void sendRequest(const Request&) override;
    void cancelRequest(RequestId) override;

protected:
    void build() override;

private:
    std::string_view defaultKey() const override { return "com.vantor.gs.backend.HttpBackend"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int, const rt::Value& blob) override { setClientId(blob["c"].text()); }
    rt::Value persist(std::string_view) override { return rt::Value::object({{"c", _clientId}}); }

    std::vector<rt::HttpHeader> headers() const;
    void onAnswer(const Request&, bool withSession, const rt::HttpResponse&);
    void onFailure(RequestId, const rt::HttpResponse&);
    void adoptClientId(const rt::HttpResponse&, const rt::Value& body);
    void setClientId(std::string_view);

    DeviceOnlyPersistence& _persistence;
    PersistenceHandle _handle;
    rt::Value _settings;
    std::string _baseUrl, _clientId, _lastClientId;
    bool _authenticated = false;
    std::map<RequestId, rt::Handle> _running;
    rt::Ref<ConnectionChecker> _checker;  // null on the web
};

}  // namespace game::gs
