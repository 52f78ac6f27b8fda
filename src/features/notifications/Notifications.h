// STAND-IN
// No notification is ever asked for, planned or shown.
#pragma once
#include "runtime/core/Object.h"

namespace game {

class NotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NotificationsManager";
    void coreInit() {}
    void init() {}
    void onAppActivate() {}
    void onAppDeactivate() {}
};

class LocalNotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LocalNotificationsManager";
};

class AskLocalNotificationsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AskLocalNotificationsManager";
    void registerPrompt() {}
};

}  // namespace game
