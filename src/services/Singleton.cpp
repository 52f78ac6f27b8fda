#include "services/Singleton.h"

#include "runtime/Runtime.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationType.h"
#include "services/device/DevicePerformanceCapabilities.h"

namespace game {
namespace {

// Keeps tasks until the game is in the foreground again.
class ForegroundTasks : public rt::Object {
public:
    static constexpr rt::Name NAME = "ForegroundTasks";

    void defer(std::function<void()> task) {
        once(Singleton::notificationDispatcher(), NotificationType::APP_BACKGROUND_STATUS, std::move(task));
    }
};

}  // namespace

struct Singleton::State {
    Flags flags;
    GameConfig gameConfig;
    BuildConfig buildConfig = BuildConfig::createReleaseBuildConfig();
    SessionFlagsVO sessionFlags;
    DevicePerformanceCapabilities capabilities;
    rt::Value gsDescriptor = rt::Value::object();
    rt::Ref<rt::EventDispatcher> bus = rt::make<rt::EventDispatcher>();
    ServicesManager services;

    static inline State* current = nullptr;
};

Singleton::State& Singleton::state() {
    if (!State::current) State::current = std::make_unique<State>().release();
    return *State::current;
}

void Singleton::shutDown() {
    if (!State::current) return;
    State::current->services.resetServices();
    const std::unique_ptr<State> ended(std::exchange(State::current, nullptr));
}

Singleton::Flags& Singleton::flags() {
    return state().flags;
}

ServicesManager& Singleton::servicesManager() {
    return state().services;
}

rt::EventDispatcher& Singleton::notificationDispatcher() {
    return *state().bus;
}

GameConfig& Singleton::gameConfig() {
    return state().gameConfig;
}

BuildConfig& Singleton::buildConfig() {
    return state().buildConfig;
}

SessionFlagsVO& Singleton::sessionFlags() {
    return state().sessionFlags;
}

DevicePerformanceCapabilities& Singleton::devicePerformanceCapabilities() {
    return state().capabilities;
}

rt::Value& Singleton::gsDescriptor() {
    return state().gsDescriptor;
}

void Singleton::setNetworkAvailable(bool available) {
    if (available == networkAvailable()) return;
    flags().networkAvailable = available;
    notificationDispatcher().send(NotificationType::NETWORK_STATUS_CHANGED, available);
}

void Singleton::setAppInBackground(bool inBackground) {
    flags().appInBackground = inBackground;
    notificationDispatcher().send(NotificationType::APP_BACKGROUND_STATUS, inBackground);
}

void Singleton::executeInForeground(std::function<void()> task) {
    if (!appInBackground()) return task();
    servicesManager().getService<ForegroundTasks>().defer(std::move(task));
}

void Singleton::openPage(std::string_view url, Offline offline) {
    if (networkAvailable() || offline == Offline::OpenAnyway) rt::runtime().openWebAddress(std::string(url));
}

}  // namespace game
