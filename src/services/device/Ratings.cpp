#include "services/device/Ratings.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/ServicesManager.h"

namespace game {
namespace {

rt::Message<> convertRateEventToZR3(std::string_view code) {
    if (code == "kEventDidDeclineToRate") return RateStatusEvent::CLICK_DECLINE;
    if (code == "kEventDidOptToRate") return RateStatusEvent::CLICK_RATE;
    return code == "kEventDidOptToRemindLater" ? RateStatusEvent::CLICK_LATER : rt::Message<>{""};
}

}  // namespace

Ratings& Ratings::instance() {
    return Singleton::service<Ratings>();
}

void Ratings::build() {
    ExtensionBinding::build();
    on(rt::runtime().stage(), rt::ACTIVATE, [this] { callDirectly("_onActivate"); });
    on(rt::runtime().stage(), rt::DEACTIVATE, [this] { callDirectly("_onDeactivate"); });
}

std::optional<std::string> Ratings::customRateText() {
    const rt::Value text = call("getCustomRateText");
    return text.isText() ? std::optional(text.toString()) : std::nullopt;
}

void Ratings::onOtherStatus(const StatusEvent& status) {
    if (status.level == "RATE_STATUS") send(convertRateEventToZR3(status.code));
}

}  // namespace game
