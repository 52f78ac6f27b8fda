// Offers of gems, for coins or for watching a video. The store's page and the popup share them.
#pragma once
#include "features/store/AbstractStoreObject.h"

namespace rt {
class Image;
class TextField;
}  // namespace rt

namespace game::UraniumOffers {

std::optional<AbstractStoreObject> videoEntry();  // no value if no video is available
inline bool isVideo(const AbstractStoreObject& item) {
    return item.currency_type != "coins";
}

struct RowParts {
    rt::Image *picture = nullptr, *priceIcon = nullptr;
    rt::TextField *amount = nullptr, *price = nullptr;
};
void show(const AbstractStoreObject&, const RowParts&);

// Sells the gems, or plays the video. Sends "uraniumPurchased" once the player has the gems, even if the row
// no longer exists.
void take(const AbstractStoreObject&);

}  // namespace game::UraniumOffers
