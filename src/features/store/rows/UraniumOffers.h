// Gems for coins and for a video, as the page and the popup both offer them.
#pragma once
#include "features/store/AbstractStoreObject.h"

namespace rt {
class Image;
class TextField;
}  // namespace rt

namespace game::UraniumOffers {

std::optional<AbstractStoreObject> videoEntry();  // none while the zone has no video
inline bool isVideo(const AbstractStoreObject& item) {
    return item.currency_type != "coins";
}

struct RowParts {
    rt::Image *picture = nullptr, *priceIcon = nullptr;
    rt::TextField *amount = nullptr, *price = nullptr;
};
void show(const AbstractStoreObject&, const RowParts&);

// Sends "uraniumPurchased" whatever the outcome, also if the row has gone by then.
void take(const AbstractStoreObject&);

}  // namespace game::UraniumOffers
