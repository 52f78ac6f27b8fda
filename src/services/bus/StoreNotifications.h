// Store, purchases, currencies, CRM and ads.
#pragma once
#include "services/bus/NotificationType.h"

namespace game {
struct AdImpressions;
struct CurrencyChange;
struct CurrencyPurchase;
struct GrantedPurchase;
struct StoreSale;
struct StoreWish;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<GrantedPurchase> PURCHASE_SUCCESS{"purchaseSuccess"};
constexpr rt::Message<StoreSale> STORE_BUY{"storeBuy"};
constexpr rt::Message<CurrencyPurchase> CURRENCY_PURCHASE_COMPLETED{"currencyPurchaseCompleted"};
constexpr rt::Message<> PURCHASE_SUCCESS_POPUP_CLOSE{"purchaseSuccessPopupClose"};
constexpr rt::Message<CurrencyChange> CURRENCY_UPDATED{"currencyUpdated"};
constexpr rt::Message<bool> SUBSCRIPTION_STATE_CHANGED{"subscriptionStateChanged"};
constexpr rt::Message<> URANIUM_PURCHASED{"uraniumPurchased"};
constexpr rt::Message<> ZIVUZODEDU_PURCHASE_SUCCESS{"zivuzodeduPurchaseComplete"};
constexpr rt::Message<rt::Value> STORE_COIN_SCROLL_TO_OBJECT{"storeCoinScrollToObject"};
constexpr rt::Message<rt::Value> STORE_URANIUM_SCROLL_TO_OBJECT{"storeUraniumScrollToObject"};
constexpr rt::Message<> NEW_STORE_ELEMENT_PRESSED{"newStoreElementPressed"};
constexpr rt::Message<> STORE_TIMED_ITEM_STATE_CHANGE{"storeTimedItemStateChange"};
constexpr rt::Message<StoreWish> STORE_SCREEN_TAB_CHANGE{"storeScreenTabChange"};
constexpr rt::Message<> STORE_SCREEN_TAB_OPEN{"storeScreenTabOpen"};
constexpr rt::Message<StoreWish> STORE_POPUP_OPEN{"storePopupOpen"};
constexpr rt::Message<> STORE_POPUP_CLOSED{"storePopupClosed"};
constexpr rt::Message<> DEBUG_STORE_TEXT_UPDATED{"debugStoreTextUpdated"};
constexpr rt::Message<> REFRESH_TRUCK{"refresh_truck"};
constexpr rt::Message<> CLOSE_CRM_POPUP{"closeCRMPopup"};
constexpr rt::Message<> CLOSE_CRM_SALE_POPUP{"closeCRMSalePopup"};
constexpr rt::Message<> REFRESH_CRM_SALE_BADGE{"refresh_crm_sale_badge"};
constexpr rt::Message<std::string> CRM_DISPATCHER{"crm_dispatcher"};
constexpr rt::Message<> CHECK_CRM_POPUPS{"checkCRMPopups"};
constexpr rt::Message<rt::Value> CRM_MAP_LOADED{"CRMMapLoaded"};
constexpr rt::Message<rt::Value> CRM_SET_POPUP_POINT{"CRMSetPopupPoint"};
constexpr rt::Message<> SHOW_CRM_POPUP{"showCRMPopup"};
constexpr rt::Message<> REWARD_VIDEO_AVAILABILITY_CHANGED{"rewardedVideoAvailabilityChanged"};
constexpr rt::Message<> REWARD_VIDEO_SUCCESS{"rewardVideoSuccess"};
constexpr rt::Message<rt::Value> REWARD_VIDEO_FAIL{"rewardVideoFail"};
constexpr rt::Message<AdImpressions> CHECK_AD_IMPRESSIONS{"checkAdImpressions"};
constexpr rt::Message<std::string> UPDATE_AD_TIME_CAP{"updateAdTimeCap"};

}  // namespace game::NotificationType
