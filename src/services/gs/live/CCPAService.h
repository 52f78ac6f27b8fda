#pragma once
#include "services/gs/net/ExponentialBackOff.h"
#include "services/gs/net/HttpManager.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

// Asks the privacy service whether this player may see adverts. In each run, adverts are off until it has
// replied. Its address is the descriptor's "ccpa.url".
class DefaultCCPAService : public rt::Object, public PriorityService {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.ccpa.CCPAService";
    using Ids = std::vector<std::string>;

    DefaultCCPAService(SystemServices&, HttpManager&, StateManager&, Environment&);

    bool showAds() const { return _showAds; }
    Ids ids() const { return _ids; }
    void setIds(Ids);  // asks the service again if they have changed

private:
    void build() override;
    Ids firstIds();
    void query();
    void onResponse(const std::string& body);
    void retryAfter(int milliseconds);

    HttpManager& _http;
    StateManager& _state;
    const std::string _url;
    ExponentialBackOff _backOff;
    Ids _ids;
    bool _showAds = false, _inQuery = false, _idsChanged = false;
    rt::Handle _retry;
};
using CCPAService = DefaultCCPAService;

}  // namespace game::gs
