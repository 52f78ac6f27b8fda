// The client's environment: the platform, its native extensions and its time zone.
#pragma once
#include "runtime/core/EventDispatcher.h"

#include <functional>
#include <map>
#include <optional>

namespace game::gs {

struct GSCapabilities {
    static GSCapabilities ofThisDevice();

    std::string manufacturer, playerType, language;
};

namespace PlatformUtils {
constexpr std::string_view PLATFORM_IOS = "ios", PLATFORM_ANDROID = "android", PLATFORM_DESKTOP = "desktop",
                           PLATFORM_WEB = "web", PLATFORM_STANDALONE = "StandAlone";

std::string_view getPlatform(const GSCapabilities& = GSCapabilities::ofThisDevice());
bool isMobile();  // true everywhere but on the web
std::string getAppVersion();
std::string getLocale(const GSCapabilities& = GSCapabilities::ofThisDevice());  // empty if unknown
rt::Value getDeviceInfo();  // throws an APIError if the device's extension is missing
}  // namespace PlatformUtils

namespace TimeZoneUtils {
std::string getTimeZone();  // "PST", or "GMT+0530" if the zone's name is unknown
std::string timeZoneOf(int utcOffsetMinutes, bool summerTime);
bool isObservingDTS();
std::int64_t getTimeZoneOffsetMs();
}  // namespace TimeZoneUtils

// Calls a native extension by its name, so that the client works with and without it.
class NEXHandler {
public:
    using Arguments = std::span<const rt::Value>;
    using Members = std::map<std::string, std::function<rt::Value(Arguments)>, std::less<>>;

    using Events = std::function<rt::EventDispatcher&()>;

    // Registers the extension for as long as this object lives.
    class Extension {
    public:
        Extension(std::string className, Members, Events = {});
        Extension(const Extension&) = delete;
        ~Extension();

    private:
        friend class NEXHandler;

        std::string _className;
        Members _members;
        Events _events;
        const Extension* _replaced;  // restored when this one ends
    };

    explicit NEXHandler(std::string className);

    bool isAvailable() const;
    bool callExists(std::string_view name) const;
    rt::Value call(std::string_view name, std::initializer_list<rt::Value> = {}) const;
    rt::EventDispatcher* events() const;  // null if the extension sends no events

private:
    std::string _className;
};

}  // namespace game::gs
