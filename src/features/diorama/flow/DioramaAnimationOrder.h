// The names of the steps of an arrival at home, for both forms.
#pragma once

#include <string_view>

namespace game::DioramaAnimationOrder {

constexpr std::string_view WIN_LEVEL_ANIMATION = "winLevelAnimation";
constexpr std::string_view SWAP_ANIMATION = "swapAnimation";
constexpr std::string_view STICKER_ANIMATION = "stickerAnimationComplete";
constexpr std::string_view BADGES_ANIMATION = "badgesAnimation";
constexpr std::string_view POPUPS = "popups";
constexpr std::string_view PENDING_PURCHASE = "pendingPurchase";
constexpr std::string_view OLD_TUTORIALS = "tutorials";
constexpr std::string_view STICKER_PLACED = "stickerPlaced";
constexpr std::string_view STICKER_REWARDS_CLAIM = "stickerRewardsClaim";
constexpr std::string_view COMPLETE_DIORAMA = "completeDiorama";
constexpr std::string_view DIORAMA_REWARDS_CLAIM = "dioramaRewardsClaim";
constexpr std::string_view DIORAMA_CONTENT_UNLOCK = "dioramaContentUnlock";
constexpr std::string_view UPDATE_PROGRESSION_BUTTON = "updateProgressionButton";
constexpr std::string_view SWAP_DIORAMA_ANIMATION = "swapDioramaAnimation";
constexpr std::string_view DEEP_LINK = "deepLink";
constexpr std::string_view CRM = "crm";
constexpr std::string_view TUTORIAL_NP_P1_S1 = "tutorialNpP1S1";
constexpr std::string_view TUTORIAL_NP_P1_S3 = "tutorialNpP1S3";
constexpr std::string_view TUTORIAL_NP_P1_S6_to_S8 = "tutorialNpP1S6_to_S8";
constexpr std::string_view TUTORIAL_NP_P2_S9 = "tutorialNpP2S9";
constexpr std::string_view TUTORIAL_EP_P1_S1_to_S6 = "tutorialEpP1_S1_to_S6";
constexpr std::string_view TUTORIAL_EP_P1_S7 = "tutorialEpP1_S7";
constexpr std::string_view TUTORIAL_DLC = "tutorialDLC";
constexpr std::string_view RACE_EVENT = "raceEvent";
constexpr std::string_view CASCADE_SALES = "cascadeSales";

}  // namespace game::DioramaAnimationOrder
