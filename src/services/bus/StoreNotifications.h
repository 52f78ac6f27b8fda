// Store, purchases, currencies, CRM and ads.
#pragma once
#include "services/bus/NotificationType.h"

namespace game::NotificationType {

constexpr rt::Message<rt::Value> PURCHASE_SUCCESS{"purchaseSuccess"};
constexpr rt::Message<rt::Value> STORE_BUY{"storeBuy"};
constexpr rt::Message<rt::Value> CURRENCY_PURCHASE_COMPLETED{"currencyPurchaseCompleted"};
constexpr rt::Message<rt::Value> PURCHASE_SUCCESS_POPUP_CLOSE{"purchaseSuccessPopupClose"};
constexpr rt::Message<rt::Value> CURRENCY_UPDATED{"currencyUpdated"};  // {oldValue, newValue, type}
constexpr rt::Message<bool> SUBSCRIPTION_STATE_CHANGED{"subscriptionStateChanged"};
constexpr rt::Message<rt::Value> URANIUM_PURCHASED{"uraniumPurchased"};
constexpr rt::Message<rt::Value> ZIVUZODEDU_PURCHASE_SUCCESS{"zivuzodeduPurchaseComplete"};
constexpr rt::Message<rt::Value> STORE_COIN_SCROLL_TO_OBJECT{"storeCoinScrollToObject"};
constexpr rt::Message<rt::Value> STORE_URANIUM_SCROLL_TO_OBJECT{"storeUraniumScrollToObject"};
constexpr rt::Message<rt::Value> NEW_STORE_ELEMENT_PRESSED{"newStoreElementPressed"};
constexpr rt::Message<rt::Value> STORE_TIMED_ITEM_STATE_CHANGE{"storeTimedItemStateChange"};
constexpr rt::Message<rt::Value> STORE_SCREEN_TAB_CHANGE{"storeScreenTabChange"};
constexpr rt::Message<rt::Value> STORE_SCREEN_TAB_OPEN{"storeScreenTabOpen"};
constexpr rt::Message<rt::Value> STORE_POPUP_OPEN{"storePopupOpen"};  // {minValue}
constexpr rt::Message<rt::Value> STORE_POPUP_CLOSED{"storePopupClosed"};
constexpr rt::Message<rt::Value> DEBUG_STORE_TEXT_UPDATED{"debugStoreTextUpdated"};
constexpr rt::Message<rt::Value> REFRESH_TRUCK{"refresh_truck"};
constexpr rt::Message<rt::Value> CLOSE_CRM_POPUP{"closeCRMPopup"};
constexpr rt::Message<rt::Value> CLOSE_CRM_SALE_POPUP{"closeCRMSalePopup"};
constexpr rt::Message<rt::Value> REFRESH_CRM_SALE_BADGE{"refresh_crm_sale_badge"};
constexpr rt::Message<rt::Value> CRM_DISPATCHER{"crm_dispatcher"};
constexpr rt::Message<> CHECK_CRM_POPUPS{"checkCRMPopups"};
constexpr rt::Message<rt::Value> CRM_MAP_LOADED{"CRMMapLoaded"};
constexpr rt::Message<rt::Value> CRM_SET_POPUP_POINT{"CRMSetPopupPoint"};
constexpr rt::Message<rt::Value> SHOW_CRM_POPUP{"showCRMPopup"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_AVAILABILITY_CHANGED{"rewardedVideoAvailabilityChanged"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_SUCCESS{"rewardVideoSuccess"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_FAIL{"rewardVideoFail"};
constexpr rt::Message<rt::Value> CHECK_AD_IMPRESSIONS{"checkAdImpressions"};
constexpr rt::Message<rt::Value> UPDATE_AD_TIME_CAP{"updateAdTimeCap"};

}  // namespace game::NotificationType
