// Social, avatars and sign-in.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<bool> FACEBOOK_CONNECTION{"startFacebookConnection"};
constexpr rt::Message<> CONNECT_TO_FACEBOOK{"connectToFacebook"};
constexpr rt::Message<> FB_CONNECT_POPUP_CLOSE{"fbConnectPopupClose"};
constexpr rt::Message<rt::Value> FB_REQUEST_SENT{"fbRequestSent"};
constexpr rt::Message<rt::Value> FB_REQUEST_NOT_SENT{"fbRequestNotSent"};
constexpr rt::Message<> NOTIFICATIONS_CHANGED{"notifications_changed"};
constexpr rt::Message<> SOCIAL_SCREEN_UPDATE{"socialScreenUpdate"};
constexpr rt::Message<> NEW_LETTER{"newLetter"};  // the game itself has written a letter to the player
constexpr rt::Message<rt::Value> SOCIAL_SCREEN_TAB_UPDATE{"socialScreenTabUpdate"};
constexpr rt::Message<std::string> SELECTED_AVATAR_CHANGED{"selectedAvatarChanged"};
constexpr rt::Message<std::string> AVATAR_UNLOCKED{"avatar_unlocked"};
constexpr rt::Message<> AVATAR_FTUE_AVATAR_CREATED{"avatarFTUEAvatarCreated"};
constexpr rt::Message<> AVATAR_FTUE_AVATAR_SELECTED{"avatarFTUEAvatarSelected"};
constexpr rt::Message<> CHECK_FOR_UNLOCKED_AVATARS{"checkForUnlockedAvatars"};
constexpr rt::Message<> UPDATED_VESSA_BADGE{"updateVessaBadge"};
constexpr rt::Message<> SIWA_LOGIN_SUCCESS{"siwaLoginSuccess"};
constexpr rt::Message<> SIWA_LOGIN_FAIL{"siwaLoginFail"};
constexpr rt::Message<> SIWA_LOGOUT{"siwaLogout"};
constexpr rt::Message<bool> SIWA_REVOKED{"siwaRevoked"};

}  // namespace game::NotificationType
