#include "services/device/IronSource.h"

#include "services/ServicesManager.h"

namespace game {

IronSource& IronSource::instance() {
    return Singleton::service<IronSource>();
}

bool IronSource::call(Text function, const NativeArguments& given) {
    if (!contextAvailable()) throw std::runtime_error("The advert network's extension is not installed");
    return callDirectly(function, given).value.toBool();
}

// The caller waits for an event, so a refused request is reported as a failed advert.
void IronSource::show(Text function, Text placement, const Event& failure) {
    if (!call(function, {placement}))
        afterMs(0, [this, failure] { send(failure, "The request was not taken"); });
}

void IronSource::onOtherStatus(const StatusEvent& status) {
    send(Event{rt::Name::of(status.level)}, status.code);
}

}  // namespace game
