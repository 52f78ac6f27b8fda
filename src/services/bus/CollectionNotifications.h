// Collections and mystery boxes.
#pragma once
#include "services/bus/NotificationType.h"

namespace game {
struct AboutEvent;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<> NEW_COLLECTIBLE{"newCollectible"};
constexpr rt::Message<rt::Value> COMPONENT_RECEIVED{"componentReceived"};
constexpr rt::Message<> COLLECTION_LOADED{"collectionLoaded"};
constexpr rt::Message<> REFRESH_COLLECTIONS{"refreshCollections"};
constexpr rt::Message<> STORE_BACK_BUTTON{"storeBackButton"};  // replace the close button by a back button
constexpr rt::Message<> SHOW_COLLECTIONS{"showCollections"};
constexpr rt::Message<rt::Value> SHOW_HIDE_COLLECTIONS_CATEGORY_LIST{"showHideCollectionsCategoryList"};
constexpr rt::Message<rt::Value> ADD_COLLECTION_LIST{"addCollectionList"};
constexpr rt::Message<AboutEvent> NEW_GROUP_OBTAINED{"newGroupObtained"};
constexpr rt::Message<AboutEvent> GROUP_UPDATED{"groupUpdated"};
constexpr rt::Message<AboutEvent> GROUP_CLAIM_REWARD{"groupClaimReward"};
constexpr rt::Message<AboutEvent> REWARDS_CLAIM_CONFIRMATION{"rewardsClaimConfirmation"};
constexpr rt::Message<> ON_URANIUM_BOX_BOUGHT{"onUraniumBoxBought"};

}  // namespace game::NotificationType
