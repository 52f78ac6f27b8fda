// The words that the quests' definitions and reports use.
#pragma once
#include <string_view>

namespace game::RequirementType {

using Word = std::string_view;

// ---- quest types ----
constexpr Word QST_TYPE_STAR_COLLECTION = "Star Collection";
constexpr Word QST_TYPE_DRINK_COLLECTION = "Drink Collection";
constexpr Word QST_TYPE_3_STAR_FINISH = "3 Star Finish";
constexpr Word QST_TYPE_COMPLETE_LEVEL_TYPE = "Complete Level Type";
constexpr Word QST_TYPE_ITEM_USAGE = "Item Usage";
constexpr Word QST_TYPE_SCORE = "Score Type";
constexpr Word QST_TYPE_CREATE = "Create";
constexpr Word QST_TYPE_WORLD = "World";
constexpr Word QST_TYPE_WIN_STREAK = "Win Streak";
constexpr Word QST_TYPE_AD = "Ad";
constexpr Word QST_TYPE_ANY = "any";  // as a target: everything of the quest's type counts
constexpr Word QST_TYPE_FIRST_NEW_LEVELS = "First New Levels";
constexpr Word QST_TYPE_HEIST = "Heist";
constexpr Word QST_TYPE_NARRATIVE = "Narrative";
constexpr Word QST_TYPE_CURRENCY = "Currency";
constexpr Word QST_TYPE_TRIES = "Tries";
constexpr Word QST_TYPE_POWER_UPS_COMBO = "PowerUp Combo";
constexpr Word QST_TYPE_DIORAMA = "Snapshot";
constexpr Word QST_TYPE_ALBUM = "Album";
constexpr Word QST_TYPE_BOXES = "Boxes";
constexpr Word QST_TYPE_STICKERS = "Stickers";
constexpr Word QST_TYPE_STICKERS_PACK = "StickersPackOpened";

// ---- targets; a colour, a piece, a level mode, a currency or a world ("world_3") can be one, too ----
constexpr Word OBJ_TYPE_STARS = "stars";
constexpr Word OBJ_TYPE_SCORE = "score";
constexpr Word OBJ_TYPE_WIN_STREAK = "winStreak";
constexpr Word OBJ_TYPE_IN_GAME_BOOSTERS = "inGameBoosters";
constexpr Word OBJ_TYPE_PRE_GAME_BOOSTERS = "preGameBoosters";
constexpr Word OBJ_TYPE_VAULT = "vault";
constexpr Word OBJ_TYPE_PLAYS = "plays";
constexpr Word OBJ_TYPE_STICKER_PACK = "stickerPack";
constexpr Word OBJ_TYPE_MYSTERY_PACK = "mysteryPack";
constexpr Word OBJ_TYPE_CTA = "cta";
constexpr Word OBJ_TYPE_SEASON = "season";
constexpr Word OBJ_TYPE_EPISODE = "episode";
constexpr Word OBJ_TYPE_FIRST = "first";
constexpr Word OBJ_TYPE_SECOND = "second";
constexpr Word OBJ_TYPE_THIRD = "third";
constexpr Word OBJ_TYPE_POWER_UP_COMBO = "powerUpCombo";

}  // namespace game::RequirementType
