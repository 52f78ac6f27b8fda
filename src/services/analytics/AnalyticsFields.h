// The parameters, and some of their values, that the analytics collector on the server knows. No code uses
// this list: TrackingManager writes the names out, so that its maps look like the collector's rows.
#pragma once
#include <string_view>

namespace game::AnalyticsFields {

constexpr std::string_view EVENT_UNIX_TM = "event_unix_tm", ROUND_ID = "round_id";
constexpr std::string_view ROOM_ID = "room_id", LEVEL_CD = "level_cd";
constexpr std::string_view ITEM_TYPE = "item_type", GAME_END_TYPE = "result_type";
constexpr std::string_view STARS_WON = "stars_won", MATCH_TYPE = "match_type";
constexpr std::string_view COMBINATIONS = "combinations", MATCHES = "matches";
constexpr std::string_view SCORE = "score", MOVES = "moves";
constexpr std::string_view MOVES_LEFT = "moves_left", SOCIAL_ID = "id";
constexpr std::string_view ITEM_ID = "item_id", BUNDLE_ID = "bundle_id";
constexpr std::string_view ITEM_SKU = "item_sku", STEP_NUM = "step_num";
constexpr std::string_view STEP_ID = "step_id", NETWORK_ID = "network";
constexpr std::string_view USER_NAME = "user_name", USER_BIRTH_DATE = "user_birth_date";
constexpr std::string_view USER_GENDER = "user_gender", USER_EMAIL = "user_email";
constexpr std::string_view POPUP_CD = "popup_cd", CLICK_CD = "click_cd";
constexpr std::string_view GIFT_ID = "gift_id", REQUEST_ID = "request_id";
constexpr std::string_view RECIPIENT_ID = "recipient_id", SENDER_ID = "sender_id";
constexpr std::string_view SHARE_TYPE_CD = "share_type_cd", GROUP_ID = "group_id";
constexpr std::string_view TEST_ID = "test_id", ERROR_CD = "error_cd";
constexpr std::string_view ERROR_DESC = "error_desc", ROUND_TIME = "round_time";
constexpr std::string_view CURRENCY_CD = "currency_cd", HARD_CURRENCY_BALANCE = "hc_bal";
constexpr std::string_view SOFT_CURRENCY_BALANCE = "sc_bal", PREGAME = "pregame";
constexpr std::string_view INGAME = "ingame", POSTGAME = "postgame";
constexpr std::string_view ACHIEVEMENT_ID = "achievement_id", ACHIEVEMENT_TYPE = "achievement_type";
constexpr std::string_view AMOUNT = "amount", PROMO_CODE_ID = "promo_code_id";
constexpr std::string_view PROMO_CODE_TYPE = "promo_code_type", PROMO_CODE_START_DT = "promo_code_start_dt";
constexpr std::string_view SESSION_TYPE = "session_type", CONNECTION_TYPE = "connection_type";
constexpr std::string_view BACKEND_ID = "backend_id", TOKEN_ID = "token_id";
constexpr std::string_view GS_ANDROID_ID = "gs_android_id", ADVERTISER_ID = "advertiser_id";
constexpr std::string_view SOURCE = "source", LOCALE = "loc";
constexpr std::string_view SOCIAL_REF = "social_ref", LAST_INVITE_REQUEST_ID = "last_invite_request_id";
constexpr std::string_view EVENT_COUNT = "event_count", PRODUCT_SKU = "product_sku";
constexpr std::string_view TYPE_CD = "type_cd", CHARACTER_NAME = "character_name";
constexpr std::string_view EVENT_ID = "event_id", GOAL_ID = "goal_id";
constexpr std::string_view ITEM_COUNT = "item_count", LOCKBOX_TYPE = "lockbox_type";
constexpr std::string_view REWARD_TYPE = "reward_type", REWARD_AMOUNT = "reward_amount";
constexpr std::string_view AVATAR = "avatar", NUM_SHUFFLES = "shuffle";
constexpr std::string_view JSIZE = "jsize", JITEMBAL = "jitem_bal";
constexpr std::string_view ITEM_BAL = "item_bal", GAME_MODE = "game_mode";
constexpr std::string_view TEAM_ID = "team_id", SUB_EVENT_ID = "sub_event_id";
constexpr std::string_view TASK_ID = "task_id", TASK_ASSIG_QTY = "task_assig_qty";
constexpr std::string_view TASK_REQ_QTY = "task_req_qty", TOT_TIME = "tot_time";
constexpr std::string_view COMP_RATE = "comp_rate", HELP_IND = "help_ind";
constexpr std::string_view RANK = "rank", ROOM_VERSION = "room_ver";
constexpr std::string_view AD_NETWORK = "ad_network", ORIGIN = "origin";
constexpr std::string_view COMPLETION = "completion", JUDI = "judi";
constexpr std::string_view APP_VERSION = "appVersion", TIMESPAN = "timespan";
constexpr std::string_view STORE_TRANSACTION_ID = "store_transaction_id", EVENTS = "events";
constexpr std::string_view DYNAMIC_TUNING_SERVICE = "dts", UNLIMITED_BOOSTER = "unlimited_booster";
constexpr std::string_view VANTORMOBILE_ABI = "abi", GAME_START_PLAY_ENABLED = "GameStart_PlayEnabled";
constexpr std::string_view HIT_PLAY_FIRST_SCENE = "HitPlay_FirstScene", TYPE = "type";
constexpr std::string_view QUATITY = "quantity", ITEM_QTY = "item_qty";
constexpr std::string_view ITEMS = "items", LOLLIPOPS = "lollipops";
constexpr std::string_view ACHIEVEMENT = "achievement", EVENT = "event";
constexpr std::string_view LOCCURR_CD = "loccurr_cd", LOCCURR_VAL = "loccurr_val";
constexpr std::string_view LOCCOUNTRY_CD = "loccountry_cd", RESULT_TYPE = "result_type";
constexpr std::string_view PREMIUM_CURRENCY_BALANCE = "hc_bal", REGULAR_CURRENCY_BALANCE = "sc_bal";
constexpr std::string_view PEARLS_CURRENCY_BALANCE = "xc_bal", AVERAGE_FPS = "avg_fps";
constexpr std::string_view MINIMUN_FPS = "min_fps", MINIMUN_FPS_MATCHING = "min_fps_matching";
constexpr std::string_view MINIMUN_FPS_THINKING = "min_fps_thinking", INBOX_SIZE_POST_CLAIM = "inbox_size";
constexpr std::string_view SHUFFLE_COUNT = "shuffle", IS_EVENT = "isEvent";
constexpr std::string_view ACTIVE_EVENTS = "activeEvents", VIP_ACTIVE = "vipActive";
constexpr std::string_view VANTOR_ID = "vantor_id", HM_FTUE_NUM = "hm_ftue_num";

// ---- values ----
constexpr std::string_view SOCIAL_CONNECT_AUTO_CONNECT = "auto_connect",
                           SOCIAL_CONNECT_FROM_SETTINGS_POPUP = "social_connect_from_settings_popup";
constexpr std::string_view SOCIAL_CONNECT_FROM_VIRAL = "social_connect_from_viral",
                           SOCIAL_CONNECT_FROM_CONNECT_POPUP = "social_connect_from_connect_popup";
constexpr std::string_view SOCIAL_CONNECT_FROM_HIGH_SCORE = "social_connect_from_high_score",
                           SOCIAL_CONNECT_FROM_TITLE = "social_connect_from_title";
constexpr std::string_view SOCIAL_CONNECT_FROM_LIVES_POPUP = "social_connect_from_lives_popup",
                           SOCIAL_CONNECT_FROM_MAIL_POPUP = "social_connect_from_mail_popup";
constexpr std::string_view SESSION_TYPE_INSTALL = "IN", SESSION_TYPE_UPDATE = "UP";
constexpr std::string_view SESSION_TYPE_NONE = "NONE", NETWORK_ID_FB = "FB";
constexpr std::string_view MATCH_4 = "match_4", MATCH_5 = "match_5";
constexpr std::string_view DOLLARS = "dollars", COINS = "coins";
constexpr std::string_view APP_ERROR_TRANSACTION_FAILURE = "transaction_failure", OOM_ZONE_KEY = "OOM";
constexpr std::string_view OOL_ZONE_KEY = "OOL";

}  // namespace game::AnalyticsFields
