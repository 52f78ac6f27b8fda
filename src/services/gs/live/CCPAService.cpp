#include "services/gs/live/CCPAService.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/net/Http.h"
#include "services/gs/GS.h"
#include "services/gs/core/PlatformUtils.h"

namespace game::gs {
namespace {

using rt::Value;

const Injectable<DefaultCCPAService, SystemServices, HttpManager, StateManager, Environment> CLASS{
    "com.vantor.gs.ccpa.DefaultCCPAService"};

constexpr rt::Logger LOG = rt::getLogger("DefaultCCPAService");
constexpr int RETRY_MS = 5000, LONGEST_WAIT_MS = 3'600'000;

Value deviceRecord() {
    try {
        return PlatformUtils::getDeviceInfo();
    } catch (const std::runtime_error& error) {
        LOG.info("The device has no ids: %s", error.what());
        return {};
    }
}

}  // namespace

DefaultCCPAService::DefaultCCPAService(SystemServices& system, HttpManager& http, StateManager& state,
                                       Environment& environment)
    : _http(http), _state(state),
      _url(environment.startupInfo()["ccpa"]["url"].toString(std::string(GS::HOME).append("v1/honeypot"))),
      _backOff(system, RETRY_MS, LONGEST_WAIT_MS) {}

void DefaultCCPAService::build() {
    Object::build();
    setIds(firstIds());
    if (!PlatformUtils::isMobile() || _state.isSocialConnected()) return;
    on(_state, GSStateEvent::CHANGE, [this](const GSStateEvent& change) {
        Ids longer = _ids;
        if (!change.isSocialConnected || std::ranges::count(longer, _state.socialId())) return;
        longer.push_back(_state.socialId());
        setIds(std::move(longer));
    });
}

DefaultCCPAService::Ids DefaultCCPAService::firstIds() {
    Ids ids{_state.isSocialConnected() ? _state.socialId() : ""};
    if (PlatformUtils::isMobile()) {
        const Value device = deviceRecord();
        const bool android = PlatformUtils::getPlatform() == PlatformUtils::PLATFORM_ANDROID;
        const bool ios = PlatformUtils::getPlatform() == PlatformUtils::PLATFORM_IOS;
        ids = {device["judi"].toString(),
               device[android ? "idfa"
                      : ios   ? "advertisingIdentifier"
                              : ""]
                   .toString(),
               ids[0],
               device[android ? "androidId"
                      : ios   ? "identifierForVendor"
                              : ""]
                   .toString()};
    }
    std::erase(ids, "");
    return ids;
}

void DefaultCCPAService::setIds(Ids ids) {
    const auto isKnown = [this](const std::string& id) { return std::ranges::count(_ids, id) > 0; };
    if (ids.size() == _ids.size() && std::ranges::all_of(ids, isKnown)) return;
    _ids = std::move(ids);
    _idsChanged = true;
    if (!_inQuery) query();
}

void DefaultCCPAService::query() {
    _inQuery = true;
    _idsChanged = false;
    std::string url = _url;
    for (const std::string& id : _ids)
        url.append(&id == &_ids.front() ? "?id=" : "&id=").append(rt::urlEncode(id));
    _http.load(
        {.url = url,
         .successCallback = guarded([this](const BasicHttpResponse& response) { onResponse(response.body); }),
         .errorCallback = guarded([this](const HttpError& error) {
             LOG.info("Error: %s", error.message.c_str());
             _backOff.reset();
             retryAfter(RETRY_MS);
         })});
}

void DefaultCCPAService::onResponse(const std::string& body) {
    LOG.debug("Response: %s", body.c_str());
    const std::optional<Value> answer = rt::tryParseJson(body);
    if (!answer || !answer->has("showAds")) {
        answer ? LOG.info("Bad response JSON from server: %s", body.c_str())
               : LOG.info("Bad response from server: Couldn't parse as JSON '%s'", body.c_str());
        return retryAfter(_backOff.nextBackOff());
    }
    _showAds = (*answer)["showAds"].toBool();
    _inQuery = false;
    _backOff.reset();
    if (_idsChanged) query();  // the player may have opted out under a new id
}

void DefaultCCPAService::retryAfter(int milliseconds) {
    _retry.cancel();
    _retry = afterMs(milliseconds, [this] { query(); });
}

}  // namespace game::gs
