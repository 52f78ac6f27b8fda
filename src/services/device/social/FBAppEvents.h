// The standard names for Facebook::logEvent.
#pragma once
#include <string_view>

namespace game::FBAppEvents {

constexpr std::string_view EVENT_NAME_ACTIVATED_APP = "fb_mobile_activate_app";
constexpr std::string_view EVENT_NAME_COMPLETED_REGISTRATION = "fb_mobile_complete_registration";
constexpr std::string_view EVENT_NAME_VIEWED_CONTENT = "fb_mobile_content_view";
constexpr std::string_view EVENT_NAME_SEARCHED = "fb_mobile_search";
constexpr std::string_view EVENT_NAME_RATED = "fb_mobile_rate";
constexpr std::string_view EVENT_NAME_COMPLETED_TUTORIAL = "fb_mobile_tutorial_completion";
constexpr std::string_view EVENT_NAME_ADDED_TO_CART = "fb_mobile_add_to_cart";
constexpr std::string_view EVENT_NAME_ADDED_TO_WISHLIST = "fb_mobile_add_to_wishlist";
constexpr std::string_view EVENT_NAME_INITIATED_CHECKOUT = "fb_mobile_initiated_checkout";
constexpr std::string_view EVENT_NAME_ADDED_PAYMENT_INFO = "fb_mobile_add_payment_info";
constexpr std::string_view EVENT_NAME_PURCHASED = "fb_mobile_purchase";
constexpr std::string_view EVENT_NAME_ACHIEVED_LEVEL = "fb_mobile_level_achieved";
constexpr std::string_view EVENT_NAME_UNLOCKED_ACHIEVEMENT = "fb_mobile_achievement_unlocked";
constexpr std::string_view EVENT_NAME_SPENT_CREDITS = "fb_mobile_spent_credits";
constexpr std::string_view EVENT_PARAM_CURRENCY = "fb_currency";
constexpr std::string_view EVENT_PARAM_REGISTRATION_METHOD = "fb_registration_method";
constexpr std::string_view EVENT_PARAM_CONTENT_TYPE = "fb_content_type";
constexpr std::string_view EVENT_PARAM_CONTENT_ID = "fb_content_id";
constexpr std::string_view EVENT_PARAM_SEARCH_STRING = "fb_search_string";
constexpr std::string_view EVENT_PARAM_SUCCESS = "fb_success";
constexpr std::string_view EVENT_PARAM_MAX_RATING_VALUE = "fb_max_rating_value";
constexpr std::string_view EVENT_PARAM_PAYMENT_INFO_AVAILABLE = "fb_payment_info_available";
constexpr std::string_view EVENT_PARAM_NUM_ITEMS = "fb_num_items";
constexpr std::string_view EVENT_PARAM_LEVEL = "fb_level";
constexpr std::string_view EVENT_PARAM_DESCRIPTION = "fb_description";
constexpr std::string_view EVENT_PARAM_VALUE_YES = "1";
constexpr std::string_view EVENT_PARAM_VALUE_NO = "0";

}  // namespace game::FBAppEvents
