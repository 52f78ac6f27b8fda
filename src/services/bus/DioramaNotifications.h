// Diorama and home-screen badges.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> DIORAMA_NEW_ID{"dioramaNewId"};
constexpr rt::Message<rt::Value> DIORAMA_TIME_UP{"dioramaTimeUp"};
constexpr rt::Message<rt::Value> DIORAMA_COMPLETED{"dioramaCompleted"};
constexpr rt::Message<rt::Value> DIORAMA_PURCHASE_COMPLETE{"dioramaPurchaseComplete"};
constexpr rt::Message<rt::Value> DIORAMA_UNLOCK_STICKER{"dioramaUnlockSticker"};
constexpr rt::Message<rt::Value> DIORAMA_UNLOCK_STICKER_ANIMATION_START{"dioramaUnlockStickerAnimationStart"};
constexpr rt::Message<rt::Value> DIORAMA_STICKER_ANIMATION_START{"dioramaStickerAnimationStart"};
constexpr rt::Message<rt::Value> DIORAMA_STICKER_RESET{"dioramaStickerReset"};
constexpr rt::Message<rt::Value> DIORAMA_ANIMATION_COMPLETE{"dioramaAnimationComplete"};
constexpr rt::Message<rt::Value> DIORAMA_PRE_ANIMATION_COMPLETE{"dioramaPreAnimationComplete"};
constexpr rt::Message<rt::Value> STAR_ANIMATION_COMPLETE{"starAnimationComplete"};
constexpr rt::Message<rt::Value> DIORAMA_SCREEN_FLOW_UPDATE{"dioramaScreenFlowUpdate"};
constexpr rt::Message<> ARRIVAL_POPUPS_CHOSEN{"arrivalPopupsChosen"};
constexpr rt::Message<rt::Value> DIORAMA_SCREEN_FLOW_ENDED{"dioramaScreenFlowEnded"};
constexpr rt::Message<rt::Value> DIORAMA_TOOLS_ON{"dioramaToolsOn"};
constexpr rt::Message<rt::Value> DIORAMA_TOOLS_OFF{"dioramaToolsOff"};
constexpr rt::Message<rt::Value> DIORAMA_TOOL_STARS{"dioramaStarsTool"};
constexpr rt::Message<rt::Value> BADGES_ANIMATION_COMPLETE{"badgesAnimationComplete"};
constexpr rt::Message<rt::Value> BADGE_REMOVE{"badgeRemove"};
constexpr rt::Message<rt::Value> BADGE_UPDATE_NOTIFICATION_MARK{"badgeUpdateNotificationMark"};
constexpr rt::Message<rt::Value> NEW_NOTIFICATION_SNAPSHOT_ELEMENT{"newNotificationSnapshotElement"};
constexpr rt::Message<rt::Value> SNAPSHOT_SCROLL_LOCK{"snapshotScrollLock"};
constexpr rt::Message<rt::Value> SNAPSHOT_SCROLL_UNLOCK{"snapshotScrollUnlock"};
constexpr rt::Message<rt::Value> SNAPSHOT_UI_SHOW{"snapshotUIShow"};

}  // namespace game::NotificationType
