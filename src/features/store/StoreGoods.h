// What the player gets for each type of item in the catalogue
//
// Items of a type that is not listed are neither charged for nor given. A feature that sells something of its
// own registers it in its own .cpp:
//
//     const StoreGoods::Entry FOR_SALE{StoreManager::AVATAR, {give, canBeGiven}};
#pragma once
#include "data/NamedRecords.h"

namespace game {

struct AbstractStoreObject;

struct Goods {
    void (*give)(const AbstractStoreObject&) = nullptr;        // null: the feature gives the goods itself
    bool (*canBeGiven)(const AbstractStoreObject&) = nullptr;  // null: always
};

using StoreGoods = rt::NamedRecords<Goods>;

}  // namespace game
