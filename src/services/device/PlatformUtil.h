// The device that the game runs on, according to content/app.json, and our web pages for support and terms.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace game::PlatformUtil {

constexpr std::string_view PLATFORM_IOS = "ios";
constexpr std::string_view PLATFORM_ANDROID = "android";
constexpr std::string_view PLATFORM_AMAZON = "amazon";
constexpr std::string_view PLATFORM_DESKTOP = "desktop";
constexpr std::string_view PLATFORM_WEB = "web";
constexpr std::string_view PLATFORM_STANDALONE = "StandAlone";

bool isAndroid();  // also true for the Amazon build
bool isiOS();
bool isAmazon();
bool isWeb();
bool isSimulator();
std::string_view getPlatform();
std::string_view getPlatformForDLC();
std::string_view getStore(std::string_view otherwise);

bool isiPhoneX();
bool isHighResolution();
float notchHeight();  // height that screens keep free at their top
float heightByPhone(std::string_view model);
bool isPixel(std::string_view model);

// Opens the support page in the browser, with a query that identifies the player to our staff.
void sendToCS();
void sendToTerms();
std::string supportQuery();
std::string browserName(std::string_view userAgent);

enum class Build { Mobile, Web };
std::string getAssetsUri(Build = Build::Mobile);
std::optional<std::int64_t> getVersion(Build = Build::Mobile);  // on the web, new each time, to avoid caches

}  // namespace game::PlatformUtil
