// The names of armatures and of their states, as in content/rigs.
#pragma once
#include "data/Name.h"

namespace game::SkeletonAnimationName {

// ---- characters: each also has a front part, see frontOf ----
inline constexpr rt::Name ORLO = "orlo";  // replaces any armature whose files are missing
inline constexpr rt::Name VESSA = "vessa";
inline constexpr rt::Name BIBBO = "bibbo";
inline constexpr rt::Name RASKO = "rasko";
inline constexpr rt::Name NUBBLEY = "nubbley";
inline constexpr rt::Name PELLUM = "pellum";
inline constexpr rt::Name ODALIND = "odalind";
inline constexpr rt::Name GRUMWALD = "grumwald";
inline constexpr rt::Name FENNICK = "fennick";
inline constexpr rt::Name TOCKWIN = "tockwin";
inline constexpr rt::Name QUILLON = "quillon";
inline constexpr rt::Name ZELVIN = "zelvin";
inline constexpr rt::Name KRZD_AND_PIMBLE = "krzd_and_pimble";
inline constexpr rt::Name VESSA_COLLECTION = "vessa_collection";
inline constexpr rt::Name BIBBO_PATH = "bibbo_path";
inline constexpr rt::Name ZELVIN_CAPSULE = "zelvin_capsule";

inline constexpr rt::Name CHARACTER_RIGS[] = {
    ORLO,
    VESSA,
    BIBBO,
    RASKO,
    NUBBLEY,
    PELLUM,
    ODALIND,
    GRUMWALD,
    FENNICK,
    TOCKWIN,
    QUILLON,
    ZELVIN,
    KRZD_AND_PIMBLE,
    VESSA_COLLECTION,
    BIBBO_PATH,
    ZELVIN_CAPSULE,
    "marrin_sailorSuit",
    "solomirProfessor",
    "raskoMask",
    "tockwin_robot",
    "quillon_highFlying",
    "orlo_drink",
    "bibbo_1977",
    "orlo_showOpener",
    "vessa_showOpener",
    "bibbo_showOpener",
    "rasko_showOpener",
    "nubbley_showOpener",
    "orlo_holidayHat",
    "bibbo_holidayHat",
    "rasko_holidayHat",
    "nubbley_holidayHat",
};
inline constexpr rt::Name SIMPLIFIED_RIGS[] = {VESSA, QUILLON, ZELVIN, VESSA_COLLECTION, ZELVIN_CAPSULE};
inline constexpr rt::Name PATH_RIGS[] = {BIBBO_PATH};
inline constexpr rt::Name KRZD_Rigs[] = {KRZD_AND_PIMBLE};

// ---- other armatures ----

// Dances. SOLOMIR is a part of DISCOBALL, and cannot be loaded by itself
inline constexpr rt::Name BIBBO_DANCE = "bibbo_dance";
inline constexpr rt::Name TARVOLD_DANCE = "tarvold_dance";
inline constexpr rt::Name VESSA_WIN = "vessaWin";
inline constexpr rt::Name RASKO_WIN = "raskoWin";
inline constexpr rt::Name DISCOBALL = "discoball";
inline constexpr rt::Name SOLOMIR = "solomir";

// Boosters
inline constexpr rt::Name VERTICAL_BOOSTER = "vertical_booster";
inline constexpr rt::Name HORIZONTAL_BOOSTER = "horizontal_booster";
inline constexpr rt::Name SINGLE_BOOSTER = "single_booster";
inline constexpr rt::Name VERTICAL_BOOSTER_XMAS = "vertical_booster_xmas";
inline constexpr rt::Name HORIZONTAL_BOOSTER_XMAS = "horizontal_booster_xmas";
inline constexpr rt::Name SINGLE_BOOSTER_XMAS = "single_booster_xmas";
inline constexpr rt::Name HALLOWEEN_HORIZONTAL_BOOSTER = "halloween_horizontal_booster";

// Out of moves
inline constexpr rt::Name OOM_RASKO = "OOMRasko";
inline constexpr rt::Name OOM_ZIVUZODEDU = "OOMZivuzodedu";
inline constexpr rt::Name OOM_ZIVUZODEDU_CRATE = "OOMZivuzodeduCrate";
inline constexpr rt::Name AYS_ZIVUZODEDU = "AYSZivuzodedu";

// The heist
inline constexpr rt::Name VAULT_DOOR = "vaultDoor";
inline constexpr rt::Name VAULT_DOOR_GOLD = "vaultDoorGold";
inline constexpr rt::Name IN_DOORS_VAULT = "inDoorsVault";
inline constexpr rt::Name IN_DOORS_VAULT_GOLD = "inDoorsVaultGold";
inline constexpr rt::Name IN_DOOR_VOSSBERG = "inDoorVossberg";
inline constexpr rt::Name WOOD_PLANK_ANIM = "woodPlankAnim";
inline constexpr rt::Name VOSSBERG_HEIST_KEEP_PLAYING = "vossbergHeistKeepPlaying";
inline constexpr rt::Name VAULT_DOOR_HALLOWEEN = "vaultDoorHalloween";
inline constexpr rt::Name VAULT_DOOR_GOLD_HALLOWEEN = "vaultDoorGoldHalloween";
inline constexpr rt::Name VAULT_DOOR_XMAS = "vaultDoorXmas";
inline constexpr rt::Name VAULT_DOOR_GOLD_XMAS = "vaultDoorGoldXmas";
inline constexpr rt::Name VAULT_DOOR_WINTER = "vaultDoorWinter";
inline constexpr rt::Name VAULT_DOOR_GOLD_WINTER = "vaultDoorGoldWinter";
inline constexpr rt::Name IN_DOOR_REAPER = "InDoorReaper";
inline constexpr rt::Name REAPER_HEIST_KEEP_PLAYING = "reaperHeistKeepPlaying";

// Props of the level modes
inline constexpr rt::Name ALL_GLASSES = "_all_glasses";
inline constexpr rt::Name PATH_MODE_GENERATOR = "pathMode_generator";
inline constexpr rt::Name KRZD_SIGN = "krzd_sign";

// Bosses
inline constexpr rt::Name BOSS_TEBBIN = "bossTebbin";
inline constexpr rt::Name BOSS_OSTRICH = "bossOstrich";
inline constexpr rt::Name BOSS_VOSSBERG = "bossVossberg";
inline constexpr rt::Name BOSS_REAPER = "bossReaper";

// The savings badge and the sticker packs
inline constexpr rt::Name VESSAS_SAVINGS_BADGE = "vessas_savings_badge";
inline constexpr rt::Name STICKER_PACK = "stickerPack";
inline constexpr rt::Name STICKER_PACK_EXTRA = "stickerPackExtra";
inline constexpr rt::Name STICKER_PACK_MYSTERY = "stickerPackMystery";
inline constexpr rt::Name STICKER_PACK_SUPER_MYSTERY = "stickerPackSuperMystery";
inline constexpr rt::Name STICKER_PACK_ULTRA_MYSTERY = "stickerPackUltraMystery";

inline constexpr rt::Name SKELETON_OSTRICH = "ostrich";
inline constexpr rt::Name CHARACTER_OSTRICH = "ostrich";

struct MapSkeleton {
    rt::Name theme, skeleton;
};
inline constexpr MapSkeleton UNIVERSAL_MAP_SKELETONS[] = {{"halloween2020", "map_allGhosts"}};

rt::Name frontOf(std::string_view character);  // name of the part drawn in front of the counter
bool isLoadable(std::string_view armature);
bool isMapSkeleton(std::string_view name);

// ---- states: "a-b" leads from a to b ----

// Customers
inline constexpr rt::Name CUSTOMER_WALK = "walk";
inline constexpr rt::Name CUSTOMER_ENTER = "enter";
inline constexpr rt::Name CUSTOMER_SOBER_LOOP = "sober_loop";
inline constexpr rt::Name CUSTOMER_DIZZY1_LOOP = "dizzy1_loop";
inline constexpr rt::Name CUSTOMER_DIZZY2_LOOP = "dizzy2_loop";
inline constexpr rt::Name CUSTOMER_SOBER_TO_NERVOUS_SOBER = "sober-nervous_sober";
inline constexpr rt::Name CUSTOMER_SOBER_TO_DRINK1 = "sober-drink1";
inline constexpr rt::Name CUSTOMER_HAPPY_SOBER = "happy_sober";
inline constexpr rt::Name CUSTOMER_NERVOUS_SOBER_LOOP = "nervous_sober_loop";
inline constexpr rt::Name CUSTOMER_NERVOUS_SOBER_TO_LOSE_SOBER = "nervous_sober-lose_sober";
inline constexpr rt::Name CUSTOMER_NERVOUS_SOBER_TO_DRINK1 = "nervous_sober-drink1";
inline constexpr rt::Name CUSTOMER_LOSE_SOBER = "lose_sober";
inline constexpr rt::Name CUSTOMER_LOSE_SOBER_TO_SOBER = "lose_sober-sober";
inline constexpr rt::Name CUSTOMER_DRINK1 = "drink1";
inline constexpr rt::Name CUSTOMER_DRINK1_TO_DIZZY1 = "drink1-dizzy1";
inline constexpr rt::Name CUSTOMER_DIZZY1_TO_DRINK2 = "dizzy1-drink2";
inline constexpr rt::Name CUSTOMER_DIZZY1_TO_NERVOUS_DIZZY = "dizzy1-nervous_dizzy";
inline constexpr rt::Name CUSTOMER_HAPPY_DIZZY1 = "happy_dizzy1";
inline constexpr rt::Name CUSTOMER_LOSE_DIZZY = "lose_dizzy";
inline constexpr rt::Name CUSTOMER_LOSE_DIZZY_TO_DIZZY1 = "lose_dizzy-dizzy1";
inline constexpr rt::Name CUSTOMER_LOSE_DIZZY_TO_DIZZY2 = "lose_dizzy-dizzy2";
inline constexpr rt::Name CUSTOMER_NERVOUS_DIZZY_LOOP = "nervous_dizzy_loop";
inline constexpr rt::Name CUSTOMER_NERVOUS_DIZZY_TO_DRINK2 = "nervous_dizzy-drink2";
inline constexpr rt::Name CUSTOMER_NERVOUS_DIZZY_TO_DRINK3 = "nervous_dizzy-drink3";
inline constexpr rt::Name CUSTOMER_NERVOUS_DIZZY_TO_LOSE_DIZZY = "nervous_dizzy-lose_dizzy";
inline constexpr rt::Name CUSTOMER_HAPPY_DIZZY2 = "happy_dizzy2";
inline constexpr rt::Name CUSTOMER_DIZZY2_TO_DRINK3 = "dizzy2-drink3";
inline constexpr rt::Name CUSTOMER_DIZZY2_TO_NERVOUS_DIZZY = "dizzy2-nervous_dizzy";
inline constexpr rt::Name CUSTOMER_DRINK2 = "drink2";
inline constexpr rt::Name CUSTOMER_DRINK2_TO_DIZZY2 = "drink2-dizzy2";
inline constexpr rt::Name CUSTOMER_DRINK3 = "drink3";
inline constexpr rt::Name CUSTOMER_EXIT = "exit";
inline constexpr rt::Name CUSTOMER_SORT_TO_BACK = "sort_to_back";
inline constexpr rt::Name CUSTOMER_SOBER_TO_LOSE_SOBER = "sober-lose_sober";
inline constexpr rt::Name CUSTOMER_LOSE_EXIT = "lose_exit";

// Customers who cheer and do not drink
inline constexpr rt::Name SIMP_CUST_HAPPY_01 = "happy_01";
inline constexpr rt::Name SIMP_CUST_HAPPY_02 = "happy_02";
inline constexpr rt::Name SIMP_CUST_HAPPY_EXIT = "happy_exit";
inline constexpr rt::Name SIMP_CUST_NERVOUS_SOBER_LOOP_TO_HAPPY_EXIT = "nervous_sober_loop-happy_exit";

// The customer of the path
inline constexpr rt::Name PATH_CUST_IDLE = "idle";
inline constexpr rt::Name PATH_CUST_IDLE_2 = "idle_2";
inline constexpr rt::Name PATH_CUST_IDLE_IDLE_2 = "idle_idle_2";
inline constexpr rt::Name PATH_CUST_IDLE_2_IDLE = "idle_2_idle";
inline constexpr rt::Name PATH_CUST_IDLE_WIN = "idle_win";
inline constexpr rt::Name PATH_CUST_WIN = "win";
inline constexpr rt::Name PATH_CUST_IDLE_NERVOUS = "idle_nervous";
inline constexpr rt::Name PATH_CUST_NERVOUS = "nervous";
inline constexpr rt::Name PATH_CUST_NERVOUS_LOSE = "nervous_lose";
inline constexpr rt::Name PATH_CUST_NERVOUS_WIN = "nervous_win";
inline constexpr rt::Name PATH_CUST_LOSE = "lose";
inline constexpr rt::Name PATH_CUST_LOSE_IDLE = "lose_idle";

// Bosses
inline constexpr rt::Name BOSS_IDLE_LOOP = "idle_loop";
inline constexpr rt::Name BOSS_ATTACK = "attack";
inline constexpr rt::Name BOSS_HIT_TO_STUN = "hit-stun";
inline constexpr rt::Name BOSS_HIT_TO_IDLE = "hit-idle";
inline constexpr rt::Name BOSS_HIT_TO_WIN = "hit-win";
inline constexpr rt::Name BOSS_STUN_LOOP = "stun_loop";
inline constexpr rt::Name BOSS_STUN_TO_WIN = "stun-win";
inline constexpr rt::Name BOSS_STUN_TO_IDLE = "stun-idle";
inline constexpr rt::Name BOSS_IDLE_TO_TELEGRAPH = "idle-telegraph";
inline constexpr rt::Name BOSS_TELEGRAPH_LOOP = "telegraph_loop";
inline constexpr rt::Name BOSS_TELEGRAPH_TO_STUN = "telegraph-stun";
inline constexpr rt::Name BOSS_TELEGRAPH_TO_WIN = "telegraph-win";
inline constexpr rt::Name BOSS_RETURN = "return";

// The runners and their sign
inline constexpr rt::Name KRZD_RUN = "run";
inline constexpr rt::Name KRZD_RUN_OFF = "run_off";
inline constexpr rt::Name KRZD_ENTER = "enter";
inline constexpr rt::Name KRZD_IDLE = "idle";
inline constexpr rt::Name KRZD_ENTER_CHASE = "enter_chase";
inline constexpr rt::Name KRZD_CHASE_01 = "chase_01";
inline constexpr rt::Name KRZD_HIDE = "hide";
inline constexpr rt::Name KRZD_IDLE_NERVOUS = "idle_nervous";
inline constexpr rt::Name KRZD_NERVOUS = "nervous";
inline constexpr rt::Name KRZD_NERVOUS_LOSE = "nervous_lose";
inline constexpr rt::Name KRZD_LOSE = "lose";
inline constexpr rt::Name KRZD_LOSE_IDLE = "lose_idle";
inline constexpr rt::Name KRZD_NERVOUS_WIN = "nervous_win";
inline constexpr rt::Name KRZD_WIN = "win";
inline constexpr rt::Name KRZD_IDLE_WIN = "idle_win";
inline constexpr rt::Name KRZD_RUN_IN_WITH_PIMBLE = "run_in_with_pimble";
inline constexpr rt::Name KRZD_RUN_IN_WITHOUT_PIMBLE = "run_in_without_pimble";
inline constexpr rt::Name KRZD_RUN_HOLDING_PATTERN_WITHOUT = "run_holding_pattern_without";
inline constexpr rt::Name KRZD_RUN_HOLDING_PATTERN_WITH = "run_holding_pattern_with";
inline constexpr rt::Name SIGN_IDLE = "idle";

// Dancers and the disco ball
inline constexpr rt::Name SOLOMIR_ENTER = "enter";
inline constexpr rt::Name SOLOMIR_DANCE_LOOP = "dance_loop";
inline constexpr rt::Name DISCOBALL_ENTER = "discoball_enter";
inline constexpr rt::Name DISCOBALL_LOOP = "discoball_loop";

// Boosters
inline constexpr rt::Name ANIMATION_BOOSTER_COLUMN = "gun_loop";
inline constexpr rt::Name ANIMATION_BOOSTER_ROW = "catbow_loop";
inline constexpr rt::Name ANIMATION_BOOSTER_SINGLE = "timemachine_loop";

// How full a glass is. These are the ends of names such as "glass_red_25"
inline constexpr rt::Name ANIMATION_GLASS_IDLE = "idle";
inline constexpr rt::Name ANIMATION_GLASS_25 = "25";
inline constexpr rt::Name ANIMATION_GLASS_50 = "50";
inline constexpr rt::Name ANIMATION_GLASS_75 = "75";
inline constexpr rt::Name ANIMATION_GLASS_100 = "100";

// The path's generator
inline constexpr rt::Name ANIMATION_PATH_IDLE_LOOP = "idle_loop";
inline constexpr rt::Name ANIMATION_PATH_COLLECT = "collect";
inline constexpr rt::Name ANIMATION_PATH_WIN = "win";

// The helicopter
inline constexpr rt::Name ANIMATION_ZIVUZODEDU_FLYING = "ZivuzodeduFlying";
inline constexpr rt::Name ANIMATION_ZIVUZODEDU_CRATE_STATIC = "CrateStatic";
inline constexpr rt::Name ANIMATION_ZIVUZODEDU_CRATE_FALLING = "CrateFalling";
inline constexpr rt::Name ANIMATION_ZIVUZODEDU_CRATE_ON_THE_FLOOR = "CrateOnTheFloor";

// The heist
inline constexpr rt::Name ANIMATION_HEIST_DOOR_KNOB_ROLL = "doorKnobRoll";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_OPEN = "doorOpen";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_CLOSED = "doorClosed";
inline constexpr rt::Name ANIMATION_HEIST_INNER_DOOR_CLOSED = "doorClosed";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_GREEN_OPENING = "doorGreenOpening";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_GREEN_IDLE = "doorGreenIdle";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_GREEN_CLOSING = "doorGreenClosing";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_RED_OPENING = "doorRedOpening";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_RED_IDLE = "doorRedIdle";
inline constexpr rt::Name ANIMATION_HEIST_DOOR_RED_CLOSING = "doorRedClosing";
inline constexpr rt::Name ANIMATION_HEIST_VOSSBERG_POPUP_IDLE = "VossbergPopupIdle";
inline constexpr rt::Name ANIMATION_HEIST_VOSSBERG_POPUP_HIT = "VossbergPopupHit";
inline constexpr rt::Name ANIMATION_HEIST_IN_DOOR_VOSSBERG_TRIGGER = "inDoorVossbergTrigger";
inline constexpr rt::Name ANIMATION_HEIST_IN_DOOR_VOSSBERG_STATIC = "inDoorVossbergStatic";
inline constexpr rt::Name ANIMATION_HEIST_WOOD_PLANK_POOF = "woodPlankPoof";

}  // namespace game::SkeletonAnimationName
