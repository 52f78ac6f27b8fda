// STAND-IN
#pragma once

#include "services/Singleton.h"
#include "services/bus/DioramaNotifications.h"

namespace game {

// The timed form has no developer menu: its button only brings out the tool that fills the bar.
struct DioramaMenuDEVPopup {
    static void open() { Singleton::notificationDispatcher().send(NotificationType::DIORAMA_TOOLS_ON); }
};

}  // namespace game
