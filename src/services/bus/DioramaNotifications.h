// Diorama and home-screen badges.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<> DIORAMA_NEW_ID{"dioramaNewId"};
constexpr rt::Message<int> DIORAMA_TIME_UP{"dioramaTimeUp"};
constexpr rt::Message<int> DIORAMA_COMPLETED{"dioramaCompleted"};
constexpr rt::Message<> DIORAMA_PURCHASE_COMPLETE{"dioramaPurchaseComplete"};
constexpr rt::Message<std::string> DIORAMA_UNLOCK_STICKER{"dioramaUnlockSticker"};
constexpr rt::Message<std::string> DIORAMA_UNLOCK_STICKER_ANIMATION_START{
    "dioramaUnlockStickerAnimationStart"};
constexpr rt::Message<std::string> DIORAMA_STICKER_ANIMATION_START{"dioramaStickerAnimationStart"};
constexpr rt::Message<std::string> DIORAMA_STICKER_RESET{"dioramaStickerReset"};
constexpr rt::Message<std::string_view> DIORAMA_ANIMATION_COMPLETE{"dioramaAnimationComplete"};
constexpr rt::Message<std::string_view> DIORAMA_PRE_ANIMATION_COMPLETE{"dioramaPreAnimationComplete"};
constexpr rt::Message<> STAR_ANIMATION_COMPLETE{"starAnimationComplete"};
constexpr rt::Message<std::string_view> DIORAMA_SCREEN_FLOW_UPDATE{"dioramaScreenFlowUpdate"};
constexpr rt::Message<> ARRIVAL_POPUPS_CHOSEN{"arrivalPopupsChosen"};
constexpr rt::Message<> DIORAMA_SCREEN_FLOW_ENDED{"dioramaScreenFlowEnded"};
constexpr rt::Message<> DIORAMA_TOOLS_ON{"dioramaToolsOn"};
constexpr rt::Message<> DIORAMA_TOOLS_OFF{"dioramaToolsOff"};
constexpr rt::Message<bool> DIORAMA_TOOL_STARS{"dioramaStarsTool"};
constexpr rt::Message<> BADGES_ANIMATION_COMPLETE{"badgesAnimationComplete"};
constexpr rt::Message<> BADGE_REMOVE{"badgeRemove"};
constexpr rt::Message<> BADGE_UPDATE_NOTIFICATION_MARK{"badgeUpdateNotificationMark"};
constexpr rt::Message<> NEW_NOTIFICATION_SNAPSHOT_ELEMENT{"newNotificationSnapshotElement"};
constexpr rt::Message<rt::Value> SNAPSHOT_SCROLL_LOCK{"snapshotScrollLock"};
constexpr rt::Message<> SNAPSHOT_SCROLL_UNLOCK{"snapshotScrollUnlock"};
constexpr rt::Message<rt::Value> SNAPSHOT_UI_SHOW{"snapshotUIShow"};

}  // namespace game::NotificationType
