#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Asks for permission before the phone's own dialog, which can be shown only once.
class PushNotificationPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PushNotificationPopup";

    PushNotificationPopup() : UIBuilderPopup(NAME, "push_optin_popup", BackKey::Closes) {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    rt::TextField* _notificationTypeText = nullptr;
    rt::Image* _notificationTypeImage = nullptr;
    ContainerButton* _acceptButton = nullptr;
    ContainerButton* _cancelButton = nullptr;
};

namespace AskLocalNotificationsManager {

enum class Ask { UntilThereIsAToken, Anyway };
// Queues the popup, but only on iOS, and by default only while the device has no push token.
void registerPrompt(Ask = Ask::UntilThereIsAToken);

}  // namespace AskLocalNotificationsManager

}  // namespace game
