// Identifies the player and the kind of device to the analytics.
#pragma once
#include "data/Value.h"

namespace game {

namespace TrackingConfig {

constexpr std::string_view IOS_PLATFORM = "ios", ANDROID_PLATFORM = "android", AMAZON_PLATFORM = "amazon";
constexpr std::string_view FACEBOOK_PLATFORM = "facebook";  // the web page, and the desktop

std::string_view currentPlatform();
std::string appId();   // content/app.json has one id for each platform
rt::Value initData();  // the device's attributes, by the names that the current platform uses

struct Browser {
    std::string name, version;
};
enum class Browsers { All, Older };  // Older: without Trident and Edge (used by GSPlatformHelper)
Browser browserOf(std::string_view userAgent, Browsers = Browsers::All);

}  // namespace TrackingConfig

// The player's ids and the device's attributes. Which ones it has depends on the platform: "iOS", "Android",
// or "Facebook" for the web page and the desktop.
class PlatformHelper {
public:
    // Throws a runtime_error for a missing attribute.
    static PlatformHelper getPlatformHelper(const rt::Value& values);

    const std::string& getPlatformName() const { return _name; }
    const std::string& getUserId() const { return _userId; }
    std::string getRealUserId() const;
    const rt::Value& getAllUserId() const { return _ids; }
    const rt::Value& getAllAttributes() const { return _attributes; }
    const std::string& getSource() const { return _source; }

private:
    std::string _name, _userId, _source;
    rt::Value _ids, _attributes;
};

}  // namespace game
