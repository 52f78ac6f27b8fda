#pragma once
#include "runtime/core/Message.h"

// Messages of FacebookManager about its session.
namespace game::SocialEventType {

constexpr rt::Message<> LOGIN{"socialLogin"};  // after every refresh while connected, not only after a login
constexpr rt::Message<> READY{"socialReady"};  // half a second after LOGIN; waits while in the background
constexpr rt::Message<> LOGOUT{"socialLogout"};
constexpr rt::Message<> LOGIN_CANCELED{"socialLoginCanceled"};
constexpr rt::Message<> LOGIN_FAILED{"socialLoginFailed"};
constexpr rt::Message<> INIT_SUCCESS{"initSuccess"};  // if the game runs in a web page: WebFacebook is ready
constexpr rt::Message<> INIT_FAILED{"initFailed"};

}  // namespace game::SocialEventType
