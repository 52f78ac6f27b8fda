#include "services/device/PlatformUtil.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/config/NotchConfigVO.h"
#include "services/device/VantorMobileWrapper.h"

namespace game::PlatformUtil {
namespace {

constexpr std::string_view IPHONE_X_MODELS[] = {"iPhone10,3", "iPhone10,6", "iPhone11,8",
                                                "iPhone11,4", "iPhone11,6", "iPhone11,2"};

constexpr float SHARE_OF_SAFE_AREA = 0.7f;

const rt::Value& descriptor() {
    return Singleton::gameConfig().descriptor;
}

bool plays(std::string_view platform) {
    return descriptor()["platform"].text() == platform;
}

bool sellsThroughAmazon() {
    return isAmazon() || Singleton::gameConfig().VENDOR == VendorFlag::AMAZON;
}

}  // namespace

bool isAndroid() {
    return plays(PLATFORM_ANDROID) || plays(PLATFORM_AMAZON);
}

bool isiOS() {
    return plays(PLATFORM_IOS);
}

bool isAmazon() {
    return std::ranges::count(descriptor()["amazonAppIds"].elements(), Singleton::gameConfig().APP_ID,
                              &rt::Value::text) > 0;
}

bool isWeb() {
    return plays(PLATFORM_WEB);
}

bool isSimulator() {
    return !isAndroid() && !isiOS() && !isAmazon();
}

std::string_view getPlatform() {
    return sellsThroughAmazon() ? PLATFORM_AMAZON : getPlatformForDLC();
}

std::string_view getPlatformForDLC() {
    if (isAndroid() || sellsThroughAmazon()) return PLATFORM_ANDROID;
    return isiOS() ? PLATFORM_IOS : PLATFORM_DESKTOP;
}

std::string_view getStore(std::string_view otherwise) {
    if (isAmazon()) return PLATFORM_AMAZON;
    if (isAndroid()) return PLATFORM_ANDROID;
    return isiOS() ? PLATFORM_IOS : otherwise;
}

bool isiPhoneX() {
    const std::string model = Singleton::vantorMobile().deviceInfo().deviceModel;
    const auto isModel = [&](std::string_view known) { return model.find(known) != model.npos; };
    return isiOS() && std::ranges::any_of(IPHONE_X_MODELS, isModel);
}

bool isHighResolution() {
    const rt::Size stage = rt::runtime().stage().size();
    return stage.height / stage.width >= 2;
}

float notchHeight() {
    const VantorMobileWrapper& device = Singleton::vantorMobile();
    const std::string model = device.deviceInfo().deviceModel;
    const float safeArea = float(device.safeAreaInset().value_or(SafeAreaInset()).top) * SHARE_OF_SAFE_AREA;
    if (!isiOS() || model.empty()) return safeArea;
    return NotchConfigVO::get()->getNotchAdjustment(model).value_or(safeArea);
}

float heightByPhone(std::string_view model) {
    return model.empty() ? 0 : BootstrapConfig::getConfig(ConfigsNames::DEVICE_SIZE_CONFIG)[model].toFloat();
}

bool isPixel(std::string_view model) {
    return heightByPhone(model) != 0;
}

std::string getAssetsUri(Build build) {
    return build == Build::Mobile ? rt::runtime().package().root() : descriptor()["webAssetsUrl"].toString();
}

std::optional<std::int64_t> getVersion(Build build) {
    if (build == Build::Mobile) return std::nullopt;
    return rt::now();
}

}  // namespace game::PlatformUtil
