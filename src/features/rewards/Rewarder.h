// Grants rewards and opens their popups. Features go through RewardGeneralSystem, which validates first.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Function.h"

#include <array>

namespace game {

enum class Tracking { On, Off };

// How to show granted rewards: `{.mode = RewardShow::AtOnce, .onClose = guarded([this] { goOn(); })}`.
struct RewardShow {
    enum Mode { Queued, First, AtOnce };
    Mode mode = Queued;
    bool inOnePopup = false;
    bool useAvatarPopUp = true;  // false: an avatar is shown like other rewards
    Rewards rolledStickers;      // if a sticker pack is shown: the stickers in it
    std::string eventId;         // the event whose texts the popups use
    std::string messageKey;      // a text key; replaces "This one is all yours" in RewardPopup
    rt::Action onClose;          // after the last popup, or at once if there is nothing to show
};

}  // namespace game

namespace game::Rewarder {

using Text = std::string_view;

// Returns what was really given: one entry or more for each reward, or an empty entry if it gave nothing.
RewardDef claimReward(const RewardDef&, Text origin, Tracking = Tracking::On);
Rewards claimRewards(const Rewards&, Text origin, Tracking = Tracking::On);

// A timed reward, such as an hour of endless hearts, runs from the moment it is granted, even if its popup is
// shown only later. Call this function when the popups of the rewards in `told` have been shown: it gives the
// lost time back. Rewards of one kind share a timer, which is extended until it lasts for all rewards of that
// kind in `all`. So `all` must hold the rewards in `told` and those that are still to be shown.
void makeTimeWhole(const Rewards& told, const Rewards& all);

void showRewardPopup(const RewardDef&, RewardShow = {});
void showRewardPopups(const Rewards&, RewardShow = {});

// ---- origins; other texts are allowed ----
constexpr Text SRC_EVENT = "event";
constexpr Text SRC_QUEST = "quest";
constexpr Text SRC_COLLECTIBLE = "collectible";
constexpr Text SRC_MYSTERYBOX = "mysteryBox";
constexpr Text SRC_DAILYBONUS = "dailyBonus";
constexpr Text SRC_DUPLICATE_BOX = "duplicateBox";
constexpr Text SRC_HARD_LEVEL = "hardLevelNode";
constexpr Text SRC_FTUE = "ftue";
constexpr Text SRC_DAILY_CALENDAR = "dailyCalendar";
constexpr Text SRC_AD = "ad";
constexpr Text SRC_NARRATIVE = "narrative";
constexpr Text SRC_DIORAMA = "diorama";
constexpr Text SRC_STICKERS_PACK = "stickersPack";
constexpr Text SRC_FIRST_TRY_WIN = "firstTryWin";
constexpr Text SRC_TUTORIAL = "tutorial";
constexpr Text SRC_FREE_BOX = "freeBox";
constexpr Text SRC_DIORAMA_STICKER_PLACE = "diorama_stickerPlace";
constexpr Text SRC_DIORAMA_EXTRA_PACK = "diorama_extraPack";
constexpr Text SRC_DIORAMA_COMPLETE = "diorama_complete";
constexpr Text SRC_DIORAMA_STICKER_PACK = "diorama_stickersPack";
constexpr Text SRC_STICKER_MILESTONE = "stickerAlbum_eightStickers";
constexpr Text SRC_STICKER_PAGE_COMPLETE = "stickerAlbum_pageComplete";

// ---- types ----
constexpr Text REWARD_CURRENCY = "currency";
constexpr Text REWARD_EVENT_CURRENCY = "event_currency";
constexpr Text REWARD_BOOSTER = "booster";
constexpr Text REWARD_PREGAME_BOOSTER = "pregame_booster";
constexpr Text REWARD_LIFE = "life";
constexpr Text REWARD_UNLIMITED_LIVES = "unlimited_lives";
constexpr Text REWARD_UNLIMITED_BOOSTER = "unlimited_booster";
constexpr Text REWARD_COMPONENT = "component";
constexpr Text REWARD_U_COMP_COMMON = "unique-component-common";
constexpr Text REWARD_U_COMP_UNCOMMON = "unique-component-uncommon";
constexpr Text REWARD_U_COMP_RARE = "unique-component-rare";
constexpr Text REWARD_R_COMP_COMMON = "component-common";
constexpr Text REWARD_R_COMP_UNCOMMON = "component-uncommon";
constexpr Text REWARD_R_COMP_RARE = "component-rare";
constexpr Text REWARD_R_COMP_EPIC = "component-epic";
constexpr Text REWARD_STICKER_PACK = "sticker_pack";
constexpr Text REWARD_LOOT_TABLE = "loot-table";
constexpr Text REWARD_AVATAR = "avatar";
constexpr Text REWARD_VESSA_COINS = "vessa_coins";
constexpr Text REWARD_HEIST_BAG = "heist_bag";
constexpr Text REWARD_STARS = "stars";
constexpr Text REWARD_PEARLS = "pearls";
constexpr Text REWARD_SEASONAL_TOKEN = "seasonal_token";
constexpr Text REWARD_STICKER = "sticker";
constexpr Text REWARD_COLLECTION_STICKER = "collection_sticker";
constexpr Text REWARD_TEAM_VS_TEAM_POINTS = "tvt_points";
inline constexpr std::array REWARD_COMPONENT_LIST{
    REWARD_R_COMP_COMMON, REWARD_R_COMP_UNCOMMON, REWARD_R_COMP_RARE, REWARD_R_COMP_EPIC,
    REWARD_U_COMP_COMMON, REWARD_U_COMP_UNCOMMON, REWARD_U_COMP_RARE};

// ---- names ----
constexpr Text REWARD_UNLIMITED_EXTRA_MOVES = "unlimited_extra_moves";
constexpr Text REWARD_UNLIMITED_RAINBOW = "unlimited_rainbow";
constexpr Text REWARD_UNLIMITED_RAINBOW_DOUBLE = "unlimited_double_rainbow";
constexpr Text REWARD_WEEKEND_LEAGUE_KEY = "weekend_league_key";
constexpr Text REWARD_DUPLICATE_URANIUM = "duplicate_uranium";
constexpr Text REWARD_MYSTERY_BOX = "mystery_box";
constexpr Text REWARD_STICKER_PACK_EXTRA_PACK = "stickerPackExtra";
constexpr Text REWARD_STICKER_PACK_MYSTERY_PACK = "stickerPackMystery";
constexpr Text REWARD_STICKER_PACK_SUPER_MYSTERY_PACK = "stickerPackSuperMystery";
constexpr Text REWARD_STICKER_PACK_ULTRA_MYSTERY_PACK = "stickerPackUltraMystery";

// ---- rarities ----
constexpr Text REWARD_COMMON = "common";
constexpr Text REWARD_UNCOMMON = "uncommon";
constexpr Text REWARD_RARE = "rare";
constexpr Text REWARD_SUPER_RARE = "super_rare";
constexpr Text REWARD_EPIC = "epic";

}  // namespace game::Rewarder
