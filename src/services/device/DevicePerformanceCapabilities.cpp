#include "services/device/DevicePerformanceCapabilities.h"

#include "services/device/PlatformUtil.h"

namespace game {
namespace {

constexpr std::string_view WEAK_MODELS[] = {"iphone3", "iphone4", "ipod5", "ipad2"};
constexpr std::int64_t LITTLE_MEMORY = 1'100'000'000;

bool isWeak(std::string_view operatingSystem) {
    const auto sameLetter = [](unsigned char a, unsigned char b) { return std::tolower(a) == b; };
    return std::ranges::any_of(WEAK_MODELS, [&](std::string_view model) {
        return !std::ranges::search(operatingSystem, model, sameLetter).empty();
    });
}

}  // namespace

void DevicePerformanceCapabilities::setMemoryValue(std::string_view operatingSystem,
                                                   std::int64_t memoryBytes) {
    if (isWeak(operatingSystem))
        LOW_MEMORY = DB_FRAME_SKIP = true;
    else if (PlatformUtil::isAndroid() && memoryBytes <= LITTLE_MEMORY)
        LOW_MEMORY = true;
}

void DevicePerformanceCapabilities::setScore(double score) {
    BLUR_ENABLED = score >= 30;
    PARTICLES_ENABLED = score >= 20;
    DB_FRAME_SKIP = score <= 30;
}

}  // namespace game
