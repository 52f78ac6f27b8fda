#include "services/bus/DispatcherUtil.h"

#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"

namespace game::DispatcherUtil {
namespace {

struct DispatchTimes : rt::Object {
    static constexpr rt::Name NAME = "DispatchTimes";
    std::unordered_map<rt::Name, rt::Milliseconds> last;
};

auto& lastSent() {
    return Singleton::servicesManager().getService<DispatchTimes>().last;
}

}  // namespace

void dispatchOnceWithin(rt::EventDispatcher& dispatcher, rt::Name name, rt::Milliseconds window) {
    const rt::TimeSource& time = rt::runtime().time();
    const rt::Milliseconds last = lastSent()[name];
    if (last != 0 && last + window > time.sinceStart()) return;

    dispatcher.sendText(name);
    lastSent()[name] = time.sinceStart();
}

void reset() {
    lastSent().clear();
}

}  // namespace game::DispatcherUtil
