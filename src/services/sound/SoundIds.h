#pragma once
#include "data/Name.h"

namespace game {

// Ids for `playSound`, such as `Sounds::SOUND_BUTTON_PRESS`. Some features define their own ids.
struct SoundIds {
    // Board moves and matches
    static constexpr rt::Name SOUND_BOTTLE_DRAG = "hm_sfx_bottle_drag";
    static constexpr rt::Name SOUND_BOTTLE_DRAG_FAIL = "hm_sfx_bottle_drag_fail";
    static constexpr rt::Name SOUND_BOTTLE_MATCH_01 = "hm_sfx_bottle_match_01";
    static constexpr rt::Name SOUND_BOTTLE_MATCH_02 = "hm_sfx_bottle_match_02";
    static constexpr rt::Name SOUND_BOTTLE_MATCH_03 = "hm_sfx_bottle_match_03";

    // Special pieces exploding
    static constexpr rt::Name SOUND_EXPLODE_BOMB = "hm_sfx_explode_bomb";
    static constexpr rt::Name SOUND_EXPLODE_DOUBLE_BOMB = "hm_sfx_explode_double_bomb";
    static constexpr rt::Name SOUND_EXPLODE_RAINBOW = "hm_sfx_explode_rainbow";
    static constexpr rt::Name SOUND_EXPLODE_MAGNET = "hm_sfx_explode_magnet";
    static constexpr rt::Name SOUND_EXPLODE_ROCKET = "hm_sfx_explode_rocket";
    static constexpr rt::Name SOUND_EXPLODE_MOLOTOV = SOUND_EXPLODE_ROCKET;
    static constexpr rt::Name SOUND_EXPLODE_ROW_COLUMN = "hm_sfx_explode_row_column";
    static constexpr rt::Name SOUND_EXPLODE_DOUBLE_RAINBOW_BOOST = "sfx_double_rainbow_piece_explode";
    static constexpr rt::Name SOUND_EXPLODE_X = "hm_sfx_explode_x";
    static constexpr rt::Name SOUND_EXPLODE_SMALL_X = "hm_sfx_explode_small_x";
    static constexpr rt::Name SOUND_EXPLODE_CROSS = "hm_sfx_explode_cross";
    static constexpr rt::Name SOUND_EXPLODE_BIG_CROSS = "hm_sfx_explode_big_cross";
    static constexpr rt::Name SOUND_EXPLODE_BOMB_X = "hm_sfx_explode_bomb_x";
    static constexpr rt::Name SOUND_EXPLODE_EIGHT_DIRECTION = "hm_sfx_explode_eight_direction";
    static constexpr rt::Name SOUND_EXPLODE_DOUBLE_RAINBOW = "hm_sfx_explode_double_rainbow";
    static constexpr rt::Name SOUND_EXPLODE_SMALL_BOMB = "hm_sfx_explode_small_bomb";

    // Special pieces created
    static constexpr rt::Name SOUND_CREATE_RAINBOW = "hm_sfx_create_rainbow";
    static constexpr rt::Name SOUND_CREATE_BOMB = "hm_sfx_create_bomb";
    static constexpr rt::Name SOUND_CREATE_ROW_COLUMN = "hm_sfx_create_row_column";
    static constexpr rt::Name SOUND_CREATE_X = "hm_sfx_create_x";
    static constexpr rt::Name SOUND_CREATE_ROCKET = "hm_sfx_create_rocket";
    static constexpr rt::Name SOUND_CREATE_MAGNET = "hm_sfx_create_magnet";

    // Blockers, pieces and board objects
    static constexpr rt::Name SOUND_EXPLODE_CAGE = "hm_sfx_explode_cage";
    static constexpr rt::Name SOUND_EXPLODE_ICE = "hm_sfx_explode_ice";
    static constexpr rt::Name SOUND_EXPLODE_HONEY = "hm_sfx_explode_honey";
    static constexpr rt::Name SOUND_EXPLODE_MARSHMALLOW = "hm_sfx_explode_marshmallow";
    static constexpr rt::Name SOUND_EXPLODE_BEE = "hm_sfx_explode_bee";
    static constexpr rt::Name SOUND_EXPLODE_SPLASHER = "hm_sfx_explode_splasher";
    static constexpr rt::Name SOUND_EXPLODE_SUGAR = "hm_sfx_sandwich_collection";
    static constexpr rt::Name SOUND_EXPLODE_BUTTER = "hm_sfx_capsule_collection";
    static constexpr rt::Name SOUND_DISCOVER_COLLECT_TARGET = "hm_sfx_hotdog_collection";
    static constexpr rt::Name SOUND_MOLOTOV_LAUNCH = "hm_sfx_molotov_launch";
    static constexpr rt::Name SOUND_DRINK_TRAY_FILL = "hm_sfx_drink_tray_fill";
    static constexpr rt::Name SOUND_DRINK_TRAY_EXPLODE = "hm_sfx_drink_tray_explode";
    static constexpr rt::Name SOUND_SPRING_LAUNCH = "hm_sfx_spring_launch";
    static constexpr rt::Name SOUND_TIMELOCKS_CLEAR = "hm_sfx_timelocks_clear";
    static constexpr rt::Name SOUND_CUSTOMER_DRINKS_01 = "hm_sfx_customer_drinks_01";
    static constexpr rt::Name SOUND_CLEAR_TILE_COMPLETE = "hm_sfx_zelvin_clothes_run";
    static constexpr rt::Name SOUND_OBJECT_SPINNER = "hm_sfx_object_spinner";
    static constexpr rt::Name SOUND_NACHO_PLATTER_01 = "hm_sfx_nacho_platter_01";
    static constexpr rt::Name SOUND_NACHO_PLATTER_02 = "hm_sfx_nacho_platter_02";
    static constexpr rt::Name SOUND_NACHO_PLATTER_03 = "hm_sfx_nacho_platter_03";
    static constexpr rt::Name SOUND_STUN_LOOP = "hm_sfx_stun_loop";
    static constexpr rt::Name SOUND_PIECE_FLYING = "hm_sfx_piece_flying";
    static constexpr rt::Name SOUND_PIECE_LANDING_01 = "hm_sfx_piece_landing_01";
    static constexpr rt::Name SOUND_PIECES_SHUFFLING = "hm_sfx_popup_no_moves_shaker";
    static constexpr rt::Name SOUND_GEM_FOUNTAIN_MATCH = "hm_sfx_gem_fountain_match";
    static constexpr rt::Name SOUND_GEM_FOUNTAIN_SPAWN = "hm_sfx_gem_fountain_spawn";
    static constexpr rt::Name SOUND_SNAIL_DEATH = "hm_snail_death";
    static constexpr rt::Name SOUND_SNAIL_GROW = "hm_snail_grow";
    static constexpr rt::Name SOUND_SNAIL_SPAWN = "hm_snail_spawn";
    static constexpr rt::Name SOUND_TRANS_MACHINE_THROW = "hm_sfx_trans_machine_throw";
    static constexpr rt::Name SOUND_TRANS_MACHINE_BREAK = "hm_sfx_trans_machine_break";
    static constexpr rt::Name SOUND_TRANS_MACHINE_TRANSFORM = "hm_sfx_trans_machine_transform";
    static constexpr rt::Name SOUND_TRANS_MACHINE_DESTROY = "hm_sfx_trans_machine_destroy";
    static constexpr rt::Name SOUND_CRYOCHAMBER_OPEN_02 = "hm_sfx_cryochamber_open_02";
    static constexpr rt::Name SOUND_CRYOCHAMBER_CLOSE_02 = "hm_sfx_cryochamber_close_02";
    static constexpr rt::Name SOUND_CRYOCHAMBER_DESTROY_START = "hm_sfx_cryochamber_destroy_start";
    static constexpr rt::Name SOUND_CRYOCHAMBER_DESTROY_END = "hm_sfx_cryochamber_destroy_end";

    // Boosters
    static constexpr rt::Name SOUND_BOOSTER_SINGLE_BLOCK_BREAKER = "hm_sfx_booster_single_block_breaker";
    static constexpr rt::Name SOUND_BOOSTER_COLUMN_BREAKER = "hm_sfx_booster_column_breaker";
    static constexpr rt::Name SOUND_BOOSTER_ROW_BREAKER = "hm_sfx_booster_row_breaker";
    static constexpr rt::Name SOUND_BOOSTER_BUTTON_READY = "hm_sfx_booster_button_ready";

    // Stars
    static constexpr rt::Name SOUND_STAR_GAMEPLAY_01 = "hm_sfx_star_gameplay_01";
    static constexpr rt::Name SOUND_STAR_GAMEPLAY_02 = "hm_sfx_star_gameplay_02";
    static constexpr rt::Name SOUND_STAR_GAMEPLAY_03 = "hm_sfx_star_gameplay_03";
    static constexpr rt::Name SOUND_STAR_LEVELCOMPLETE_01 = "hm_sfx_star_levelcomplete_01";
    static constexpr rt::Name SOUND_STAR_LEVELCOMPLETE_02 = "hm_sfx_star_levelcomplete_02";
    static constexpr rt::Name SOUND_STAR_LEVELCOMPLETE_03 = "hm_sfx_star_levelcomplete_03";
    static constexpr rt::Name SOUND_STAR_LEVELCOMPLETE_SPARKLE = "hm_sfx_star_levelcomplete_sparkle";
    static constexpr rt::Name SOUND_STAR_MAP_01 = "hm_sfx_star_map_01";
    static constexpr rt::Name SOUND_STAR_MAP_02 = "hm_sfx_star_map_02";
    static constexpr rt::Name SOUND_STAR_MAP_03 = "hm_sfx_star_map_03";

    // Interface, map and rewards
    static constexpr rt::Name SOUND_POPUP_OPEN = "hm_sfx_ui_popup_open";
    static constexpr rt::Name SOUND_SLIDER_OPEN = "hm_sfx_ui_slider_open";
    static constexpr rt::Name SOUND_BUTTON_PRESS = "hm_sfx_ui_button_press";
    static constexpr rt::Name SOUND_BUTTON_PRESS_VIGNETTE = SOUND_BUTTON_PRESS;
    static constexpr rt::Name SOUND_POPUP_LEVEL_FAILED = "hm_sfx_lost_heart";
    static constexpr rt::Name SOUND_MAP_LEVEL_UNLOCKED = "hm_sfx_map_level_unlocked";
    static constexpr rt::Name SOUND_WORLD_TRANSITION_CAR_DRIVING = "hm_sfx_world_transition_car_driving";
    static constexpr rt::Name SOUND_WORLD_TRANSITION_CLOUDS = "hm_sfx_world_transition_clouds";
    static constexpr rt::Name SOUND_MORE_LIVES_PURCHASED = "hm_sfx_more_lives_purchased";
    static constexpr rt::Name SOUND_COINS_PURCHASED = "hm_sfx_coins_purchased";
    static constexpr rt::Name SOUND_CLAIM_QUEST_REWARD_URANIUM = "hm_sfx_claim_quest_reward_uranium";
    static constexpr rt::Name SOUND_GARAGE_DOOR = "hm_sfx_garage_door";
    static constexpr rt::Name SOUND_LEMUR = "hm_sfx_gloomcap_stinger";

    // Boss and attacks
    static constexpr rt::Name SOUND_BOSS_DEFEATED = "hm_sfx_boss_defeated";
    static constexpr rt::Name SOUND_BOSS_PUNCH_01 = "hm_sfx_boss_punch_01";
    static constexpr rt::Name SOUND_BOSS_PUNCH_02 = "hm_sfx_boss_punch_02";
    static constexpr rt::Name SOUND_BOSS_STUNNED_SCREEN_SHAKE = "hm_sfx_boss_stunned_screen_shake";
    static constexpr rt::Name SOUND_BOSS_ROUND_DING = "hm_sfx_boss_round_ding";
    static constexpr rt::Name SOUND_BOSS_TILE_LIGHTUP = "hm_sfx_boss_tile_lightup";
    static constexpr rt::Name SOUND_BUFF_CAST = "hm_sfx_buff_cast";
    static constexpr rt::Name SOUND_ABILITY_CAST = "hm_sfx_ability_cast";
    static constexpr rt::Name SOUND_BASIC_ATTACK = "hm_sfx_basic_attack";
    static constexpr rt::Name SOUND_DIRECT_ATTACK = "hm_sfx_direct_attack";
    static constexpr rt::Name SOUND_STUN_ATTACK = "hm_sfx_stun_attack";
    static constexpr rt::Name SOUND_SFX_BAORD_BOMB_ATTACK = "hm_sfx_board_bomb_attack";

    // Path mode
    static constexpr rt::Name SOUND_PATH_GOAL_REACHED = "hm_pathmode_sfx_goal_reached";
    static constexpr rt::Name SOUND_PATH_ISOTOPE_MOVE = "hm_pathmode_sfx_isotope_move";
    static constexpr rt::Name SOUND_PATH_MATCH_BATTERIES = "hm_pathmode_sfx_match_batteries";
    static constexpr rt::Name SOUND_PATH_PATH_OBSTACLE = "hm_pathmode_sfx_path_obstacle";

    // Hidden-runner mode
    static constexpr rt::Name SOUND_KRZD_DROPIN = "hm_sfx_krzd_dropin";
    static constexpr rt::Name SOUND_KRZD_GREASE_SPLAT = "hm_sfx_krzd_grease_splat";
    static constexpr rt::Name SOUND_KRZD_POP_OUT = "hm_sfx_krzd_pop_out";

    // Win streak and map events
    static constexpr rt::Name SOUND_WINSTREAK_GARAGE_UPGRADE = "hm_winstreak_sfx_garage_upgrade";
    static constexpr rt::Name SOUND_WINSTREAK_METER_DOWN = "hm_winstreak_sfx_meter_down";
    static constexpr rt::Name SOUND_WINSTREAK_METER_DOWNGRADE_EXPLOSION =
        "hm_winstreak_sfx_meter_downgrade_explosion";
    static constexpr rt::Name SOUND_WINSTREAK_METER_UP = "hm_winstreak_sfx_meter_up";
    static constexpr rt::Name SOUND_WINSTREAK_METER_UPGRADE_EXPLOSION =
        "hm_winstreak_sfx_meter_upgrade_explosion";
    static constexpr rt::Name SOUND_WINSTREAK_REWARD_PLUSMOVES = "hm_winstreak_sfx_reward_plusmoves";
    static constexpr rt::Name SOUND_WINSTREAK_REWARD_POWERUP = "hm_winstreak_sfx_reward_powerup";
    static constexpr rt::Name SOUND_WINSTREAK_REWARD_TRUCK_PASS = "hm_winstreak_sfx_reward_truck_pass";
    static constexpr rt::Name SOUND_ENEMY_TRUCK_CAPTURED = "hm_sfx_enemy_truck_captured";
    static constexpr rt::Name SOUND_USER_TRUCK_CAPTURED = "hm_sfx_user_truck_captured";

    // Last-resort offer
    static constexpr rt::Name SOUND_LAST_RESORT_ACCEPT = "hm_last_resort_accept_sfx";
    static constexpr rt::Name SOUND_LAST_RESORT_EXPLOSION = "hm_last_resort_explosion_sfx";
    static constexpr rt::Name SOUND_LAST_RESORT_FLY = "hm_last_resort_fly_sfx";
    static constexpr rt::Name SOUND_LAST_RESORT_POWER = "hm_last_resort_power_sfx";

    // Heist
    static constexpr rt::Name SOUND_HEIST_VOSSBERG_APPEARS_QUICK = "sfx_the_heist_vossberg_appears_quick";
    static constexpr rt::Name SOUND_HEIST_DOOR_OPENING = "sfx_the_heist_door_opening";
    static constexpr rt::Name SOUND_HEIST_DOOR_REWARD_REVEALED = "sfx_the_heist_door_reward_revealed";
    static constexpr rt::Name SOUND_HEIST_DOOR_SEALED = "sfx_the_heist_door_sealed";
    static constexpr rt::Name SOUND_HEIST_GOLDEN_VAULT = "sfx_the_heist_golden_vault";
    static constexpr rt::Name SOUND_HEIST_GOLDEN_VAULT_REWARD = "sfx_the_heist_golden_vault_reward";
    static constexpr rt::Name SOUND_HEIST_KEEP_PLAYING_POPUP = "sfx_the_heist_keep_playing_popup";
    static constexpr rt::Name SOUND_HEIST_REWARD_TRAVELING_PANEL = "sfx_the_heist_reward_traveling_panel";
    static constexpr rt::Name SOUND_HEIST_VAULT_OPENING = "sfx_the_heist_vault_opening";
    static constexpr rt::Name SOUND_HEIST_VAULT_TURNING = "sfx_the_heist_vault_turning";
    static constexpr rt::Name SOUND_HEIST_STINGER_WIN_POPUP = "stg_heist_win";
    static constexpr rt::Name SOUND_HEIST_STINGER_LOSE_POPUP = "stg_heist_lose";
    static constexpr rt::Name HEIST_MUSIC = "mus_heist_bgm";

    // Music tracks and stingers
    static constexpr rt::Name MUSIC_TITLE_MUSIC = "hm_mus_map_bgm_01";
    static constexpr rt::Name MUSIC_ORDER_MUSIC = "hm_mus_levelplay_bgm_01";
    static constexpr rt::Name MUSIC_BOSS_MUSIC = "hm_mus_boss_bgm_01";
    static constexpr rt::Name MUSIC_KIWI_MUSIC = "hm_music_zelvin_bgm";
    static constexpr rt::Name MUSIC_COLLECT_TARGET_MUSIC = "hm_music_vessa_bgm";
    static constexpr rt::Name MUSIC_QUILLON_MODE = "hm_mus_quillon_mode";
    static constexpr rt::Name MUSIC_BIBBO_PATH = "hm_pathmode_mus_bibbo_path";
    static constexpr rt::Name MUSIC_KRZD_MODE = "hm_mus_krzd_mode";
    static constexpr rt::Name MUSIC_POPUP_LEVEL_FAILED = "hm_stg_level_failed";
    static constexpr rt::Name MUSIC_DANCING_SOLOMIR = "hm_mus_dancing_solomir";
    static constexpr rt::Name MUSIC_WIN_DANCING_BIBBO = "hm_mus_win_dancing_bibbo";
    static constexpr rt::Name MUSIC_WIN_DANCING_TARVOLD = "hm_mus_win_dancing_tarvold";
    static constexpr rt::Name MUSIC_WIN_DANCING_VESSA = "hm_mus_win_dancing_vessa";
    static constexpr rt::Name MUSIC_RASKO_POLKA_DANCE = "hm_mus_rasko_polka_dance";

    // Voice lines
    static constexpr rt::Name SOUND_VOICE_TIER_BONUS = "hm_vo_orlo_tier_bonus_01";
    static constexpr rt::Name SOUND_VOICE_NO_MATCHES = "hm_vo_orlo_no_matches_01";
    static constexpr rt::Name SOUND_VOICE_LOSE = "hm_vo_orlo_lose_01";
    static constexpr rt::Name SOUND_VOICE_BIBBO_OHHOHOYOU = "hm_vo_Bibbo_ohhohoyou_01";
    static constexpr rt::Name SOUND_VOICE_BIBBO_OHMY = "hm_vo_Bibbo_ohmy_01";
    static constexpr rt::Name SOUND_VOICE_MORKO_OHBOY = "hm_vo_Morko_ohboy_01";
    static constexpr rt::Name SOUND_VOICE_ORLO_OHGODYES = "hm_vo_Orlo_ohgodyes_01";
    static constexpr rt::Name SOUND_VOICE_ORLO_SWEETHIGHFIVE = "hm_vo_Orlo_sweethighfive_01";
    static constexpr rt::Name SOUND_VOICE_VESSA_WOWTHATSIMPRESSIVE = "hm_vo_Vessa_wowthatsimpressive_01";
    static constexpr rt::Name SOUND_VOICE_WENNA_THATSWONDERFUL = "hm_vo_Wenna_thatswonderful_01";
    static constexpr rt::Name SOUND_VOICE_ZELVIN_THATWASTERRIFIC = "hm_vo_Zelvin_thatwasterrific_01";
    static constexpr rt::Name SOUND_VOICE_ALLRIGHT = "hm_vo_allright";
    static constexpr rt::Name SOUND_VOICE_THATSAWESOME = "hm_vo_thatsawesome";
    static constexpr rt::Name SOUND_VOICE_ZIBBIDY = "hm_vo_zibbidy";
};

}  // namespace game
