#pragma once
#include "features/store/rows/StoreUIBuilderUIElement.h"
#include "features/store/rows/UraniumOffers.h"

namespace game {

// A row with gems on the store's page.
class UraniumStoreRowElement : public StoreUIBuilderUIElement {
public:
    UraniumStoreRowElement(AbstractStoreObject item, const std::string& layoutSuffix)
        : StoreUIBuilderUIElement("UraniumStoreRowElement", "uranium_store_normal_row" + layoutSuffix),
          _item(std::move(item)) {}

    void setButtonsEnabled(bool enabled) override { _uraniumButton->setTouchable(enabled); }

private:
    void bind(rt::Binder&) override;
    void build() override;

    AbstractStoreObject _item;
    UraniumOffers::RowParts _parts;
    ContainerButton* _uraniumButton = nullptr;
};

// A row with gems in the popup.
class UraniumStoreRow : public UIBuilderUIElement {
public:
    UraniumStoreRow() : UIBuilderUIElement("UraniumStoreRow", "uranium_item", Scaling::ToParent) {}
    void init(const AbstractStoreObject&);

private:
    void bind(rt::Binder&) override;

    UraniumOffers::RowParts _parts;
    ContainerButton* _uraniumButton = nullptr;
};

}  // namespace game
