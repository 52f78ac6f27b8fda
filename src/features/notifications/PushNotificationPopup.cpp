#include "features/notifications/PushNotificationPopup.h"

#include "runtime/Runtime.h"
#include "services/BuildConfig.h"
#include "services/ServicesManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/device/bridge/TryNative.h"
#include "services/player/LocalPersist.h"

namespace game {
namespace {

struct Pitch {
    const char *text, *texture;
};
constexpr Pitch PITCHES[] = {
    {"opt_in_opt_out_1", "fullLife"}, {"opt_in_opt_out_2", "giftBox"}, {"opt_in_opt_out_3", "eventBox"}};
constexpr int DRAWS[] = {0, 1, 1, 2};

}  // namespace

void PushNotificationPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("notificationTypeText", _notificationTypeText);
    b.need("notificationTypeImage", _notificationTypeImage);
    b.need("acceptButton", _acceptButton);
    b.need("cancelButton", _cancelButton);
}

void PushNotificationPopup::init() {
    UIBuilderPopup::init();
    const Pitch& pitch = PITCHES[DRAWS[rt::runtime().random().next() % std::size(DRAWS)]];
    _notificationTypeText->setText(localized(pitch.text));
    _notificationTypeImage->setTexture(texture(pitch.texture), rt::Image::Fit::KeepSize);
    tap(_cancelButton, [this] { closePopUp(); });
    tap(_acceptButton, [this] {
        tryNative([] { Singleton::vantorMobile().registerForNotifications(); });
        closePopUp();
    });
}

void AskLocalNotificationsManager::registerPrompt(Ask ask) {
    if (!Singleton::buildConfig().MOBILE_BUILD || !PlatformUtil::isiOS()) return;
    LocalPersist& local = Singleton::service<LocalPersist>();
    if (ask != Ask::Anyway && !local.localData().aksForIOSNotification) return;
    rt::make<PushNotificationPopup>()->pushToQueue(
        [&local] { local.edit([](LocalData& data) { data.aksForIOSNotification = false; }); });
}

}  // namespace game
