#include "services/device/crashes/Crashlytics.h"

#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/Logging.h"
#include "services/device/PlatformUtil.h"
#include "services/gs/GS.h"

#include <zlib.h>

namespace game {
namespace {

std::string productId() {
    const char* suffix = PlatformUtil::isAmazon()    ? ".am"
                         : PlatformUtil::isAndroid() ? ".gp"
                         : PlatformUtil::isiOS()     ? ""
                                                     : ".dk";
    return Singleton::gameConfig().descriptor["productId"].toString() + suffix;
}

std::int32_t checksumOf(std::string_view text) {
    return std::int32_t(crc32_z(0, reinterpret_cast<const Bytef*>(text.data()), text.size()));
}

}  // namespace

const rt::FieldList& NonFatalError::fields() {
    using E = NonFatalError;
    static const rt::FieldList list{{"description", &E::description}, {"reason", &E::reason},
                                    {"suggestion", &E::suggestion},   {"productId", &E::productId},
                                    {"domain", &E::domain},           {"code", &E::code}};
    return list;
}

void Crashlytics::log(Text message) {
    if (message.empty()) throw ArgumentError("Crashlytics.log() message cannot be null or empty");
    callDirectly("log", {message});
}

Crashlytics::Methods Crashlytics::nativeMethods() {
    return {{"onCrashDetectedOnPreviousExecution",
             told([this](const NativeArguments&) { send(CRASH_ON_PREVIOUS_EXECUTION); })}};
}

void CrashlyticsManager::init() {
    Crashlytics& reporter = Singleton::service<Crashlytics>();
    reporter.setUserId(Singleton::gs().clientId());
    _initialised = true;
    on(reporter, Crashlytics::CRASH_ON_PREVIOUS_EXECUTION,
       [] { Logging::trace("Crash detected on previous execution"); });
}

void CrashlyticsManager::error(std::string_view error) {
    if (PlatformUtil::isWeb() || !_initialised || error.empty()) return;
    Singleton::service<Crashlytics>().reportNonFatalError(
        {.description = std::string(error),
         .reason = std::string(error.substr(0, error.find('\n'))),
         .suggestion = "",
         .productId = productId(),
         .domain = "hollowmere",
         .code = checksumOf(error)});
}

void NativeManager::crashlytics_setCustomKey(std::string_view key, std::string_view value) {
    const rt::Milliseconds now = rt::now();
    const auto [last, isFirst] = _lastPass.emplace("crashlytics_setCustomKey." + std::string(key), now);
    if (!isFirst && now - last->second <= _cooldown) return;
    last->second = now;
    Singleton::service<Crashlytics>().setCustomKey(key, value);
}

}  // namespace game
