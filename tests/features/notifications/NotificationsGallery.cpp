#include "features/notifications/PushNotificationPopup.h"
#include "support/Gallery.h"

namespace {

const test::Exhibit PROMPT{"push_optin", [](test::Player& game) {
                               game.toTitle();
                               game.open<game::PushNotificationPopup>();
                           }};

}  // namespace
