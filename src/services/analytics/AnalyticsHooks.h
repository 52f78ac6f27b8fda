// The events that the analytics collector on the server knows.
#pragma once
#include <string_view>

namespace game::AnalyticsHooks {

constexpr std::string_view GAME_START = "ROUND_START";
constexpr std::string_view GAME_END = "ROUND_END";
constexpr std::string_view LEVELUP = "LEVEL_UP";
constexpr std::string_view GAME_POWERUP = "GAME_POWERUP";
constexpr std::string_view GAME_TUTORIALSTEP = "GAME_TUTORIALSTEP";
constexpr std::string_view GAME_TUTORIALSKIP = "GAME_TUTORIALSKIP";
constexpr std::string_view GAME_ITEMBUY = "GAME_ITEMBUY";
constexpr std::string_view GAME_STOREBUY = "GAME_STOREBUY";
constexpr std::string_view GAME_EPISODE_UNLOCK = "GAME_ITEMUNLOCK";
constexpr std::string_view SOCIAL_CONNECT = "SOCIAL_CONNECT";
constexpr std::string_view APP_INIT_START = "APP_INIT_START";
constexpr std::string_view APP_INIT_END = "APP_INIT_END";
constexpr std::string_view APP_POPUP_SHOWED = "APP_POPUP_SHOWED";
constexpr std::string_view APP_POPUP_CLICKED = "APP_POPUP_CLICKED";
constexpr std::string_view APP_NOTIFICATION_SHOWED = "APP_NOTIFICATION_SHOWED";
constexpr std::string_view APP_NOTIFICATION_CLICKED = "APP_NOTIFICATION_CLICKED";
constexpr std::string_view SOCIAL_CLICK = "SOCIAL_CLICK";
constexpr std::string_view SOCIAL_CONNECT_START = "SOCIAL_CONNECT_START";
constexpr std::string_view SOCIAL_ASKGIFT = "SOCIAL_ASKGIFT";
constexpr std::string_view SOCIAL_SENDGIFT = "SOCIAL_SENDGIFT";
constexpr std::string_view SOCIAL_RECEIVEGIFT = "SOCIAL_RECEIVEGIFT";
constexpr std::string_view SOCIAL_INVITE = "SOCIAL_INVITE";
constexpr std::string_view SOCIAL_SHARE = "SOCIAL_SHARE";
constexpr std::string_view SOCIAL_CONNECT_TRUCK = "SOCIAL_CONNECT_TRUCK";
constexpr std::string_view ABTEST_GROUP = "ABTEST_GROUP";
constexpr std::string_view GAME_BONUS = "GAME_BONUS";
constexpr std::string_view APP_ITEMLOAD_START = "APP_ITEMLOAD_START";
constexpr std::string_view APP_ITEMLOAD_END = "APP_ITEMLOAD_END";
constexpr std::string_view APP_ITEM_SHOWED = "APP_ITEM_SHOWED";
constexpr std::string_view APP_ERROR = "APP_ERROR";
constexpr std::string_view SESSION_DATA = "SESSION_DATA";
constexpr std::string_view END_SESSION = "END_SESSION";
constexpr std::string_view LOW_MEMORY = "LOW_MEMORY";
constexpr std::string_view APP_ITEM_CLICKED = "APP_ITEM_CLICKED";
constexpr std::string_view DLC_CHARACTER_MISSING = "DLC_CHARACTER_MISSING";
constexpr std::string_view DLC_CHARACTER_FOUND = "DLC_CHARACTER_FOUND";
constexpr std::string_view DLC_MAP_MISSING = "DLC_MAP_MISSING";
constexpr std::string_view EVENT_STARTED = "EVENT_STARTED";
constexpr std::string_view EVENT_GOAL_COMPLETED = "EVENT_GOAL_COMPLETED";
constexpr std::string_view EVENT_REWARD_COLLECTED = "EVENT_REWARD_COLLECTED";
constexpr std::string_view EVENT_LOCKBOX_OPENED = "EVENT_LOCKBOX_OPENED";
constexpr std::string_view EVENT_LOCKBOX_CURRENCY_EARNED = "EVENT_LOCKBOX_CURRENCY_EARNED";
constexpr std::string_view DAILY_ACHIEVEMENT_COMPLETE = "DAILY_ACHIEVEMENT_COMPLETE";
constexpr std::string_view GAME_BALANCE = "GAME_BALANCE";
constexpr std::string_view TASK_START = "TASK_START";
constexpr std::string_view TASK_END = "TASK_END";
constexpr std::string_view TASK_UPDATE = "TASK_UPDATE";
constexpr std::string_view GAME_USER_STATE = "GAME_USER_STATE";
constexpr std::string_view APP_TIMESPAN = "APP_TIMESPAN";
constexpr std::string_view GAME_MOVE = "GAME_MOVE";
constexpr std::string_view START_SESSION = "START_SESSION";
constexpr std::string_view TOVREL_ASKGIFT = "TOVREL_ASKGIFT";
constexpr std::string_view TOVREL_SENDGIFT = "TOVREL_SENDGIFT";

}  // namespace game::AnalyticsHooks
