// Gems for coins and for a video, used by both the store's page and the popup.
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

// Sends "uraniumPurchased" when the player has received the gems, even if the row no longer exists.
void take(const AbstractStoreObject&);

}  // namespace game::UraniumOffers
