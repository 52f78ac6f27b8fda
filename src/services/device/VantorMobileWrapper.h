// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

// What a phone would tell the game. A test, or a developer's menu, changes the fields and sends the events.
class VantorMobileWrapper : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "VantorMobileWrapper";
    static constexpr rt::Message<std::string> EVENT_OPEN_URL{"openURL"};
    static constexpr rt::Message<> EVENT_LOW_MEMORY_WARNING{"lowMemoryWarning"};
    static constexpr rt::Message<> NETWORK_CHANGE{"networkChange"};

    struct DeviceInfo {
        std::string osVersion = "13";
        std::string deviceModel = "Window";
        std::string deviceId, identifierForVendor, androidId, judi;
        std::string deviceToken, ipAddress, macAddress;
    };
    DeviceInfo deviceInfo;
    std::int64_t deviceMemoryRam = 8'000'000'000;
    float safeAreaTop = 0;

    bool hasNetworkLink() const { return _linked; }
    void setNetworkLink(bool);
    void followMachineNetwork();  // from now on the link is this computer's

    rt::Value registerAppForAdNetworkAttribution() { return {}; }
    void showAdNetworkTrackingConsentDialog(rt::Function<void(const rt::Value& event)> answer) { answer({}); }
    bool isTrackingAuthorized() const { return false; }
    void registerForNotifications() {}
    void createDefaultNotificationChannel(std::string_view /*name*/, std::string_view /*description*/) {}

private:
    void build() override;

    bool _linked = true;
    bool _machineLinked = true;
};

}  // namespace game
