// The rows of the older coin store, StorePopUp.
#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class CoinListRow : public UIBuilderUIElement {
public:
    bool grantsUnlimitedLives() const { return _item.grantsUnlimitedLives; }
    ContainerButton& containerButton() { return *_containerButton; }

protected:
    CoinListRow(rt::Name name, std::string_view layoutName)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent) {}

    void bind(rt::Binder&) override;
    void sell(CurrencyStoreObject);
    rt::DisplayObject* showOnly(std::string_view picture);

    CurrencyStoreObject _item;
    rt::TextField* _amount = nullptr;

private:
    rt::Container* _pictures = nullptr;
    rt::TextField* _buttonText = nullptr;
    ContainerButton* _containerButton = nullptr;
};

// A coin pack. The button is gold if unlimited hearts come with the coins.
class StoreRow : public CoinListRow {
public:
    StoreRow() : CoinListRow("StoreRow", "coinstore_item") {}
    void init(CurrencyStoreObject pack, float listWidth);
};

class StoreBundleElement : public CoinListRow {
public:
    StoreBundleElement() : CoinListRow("StoreBundleElement", "coinstore_itemBundle") {}
    void init(const CurrencyStoreObject& bundle);

private:
    void bind(rt::Binder&) override;
    void addSparkles(rt::Container& picture);

    rt::TextField* _discountAmount = nullptr;
};

}  // namespace game
