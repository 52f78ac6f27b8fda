#include "features/store/rows/UraniumStoreRowElement.h"

namespace game {

void UraniumStoreRowElement::bind(rt::Binder& b) {
    StoreUIBuilderUIElement::bind(b);
    b.need("image", _parts.picture);
    b.need("icon", _parts.priceIcon);
    b.need("uraniumText", _parts.amount);
    b.need("priceText", _parts.price);
    b.need("uraniumButton", _uraniumButton);
}

void UraniumStoreRowElement::build() {
    StoreUIBuilderUIElement::build();
    UraniumOffers::show(_item, _parts);
    tap(_uraniumButton, [this] { UraniumOffers::take(_item); });
}

void UraniumStoreRow::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("uraniumIcon", _parts.picture);
    b.need("iconPrize", _parts.priceIcon);
    b.need("uraniumText", _parts.amount);
    b.need("uraniumPrice", _parts.price);
    b.need("uraniumButton", _uraniumButton);
}

void UraniumStoreRow::init(const AbstractStoreObject& item) {
    UraniumOffers::show(item, _parts);
    tap(_uraniumButton, [item] { UraniumOffers::take(item); });
}

}  // namespace game
