#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/store/page/StoreVariantConfigVO.h"
#include "features/store/rows/StoreUIBuilderUIElement.h"

namespace rt {
class Group;
}

namespace game {

class RewardElement;

// The row of an item that costs real money, or of the free box. An item's title, picture and price appear
// once setColorConfig or setExpandedColorConfig is called. The layout needs no part except the button.
class StoreRowElement : public StoreUIBuilderUIElement {
public:
    void setColorConfig();          // sets the look from "MainMapConfig"
    void setExpandedColorConfig();  // sets the look from "StoreVariantConfig"
    void setButtonsEnabled(bool enabled) override { _purchaseButton->setTouchable(enabled); }

protected:
    StoreRowElement(rt::Name name, std::string_view layoutName, CurrencyStoreObject item = {})
        : StoreUIBuilderUIElement(name, layoutName), _item(std::move(item)) {}

    void bind(rt::Binder&) override;
    void build() override;
    void startAnimations() override;
    void stopAnimations() override;

    virtual void setCoins();
    virtual void setLayout();
    virtual void setVisual();
    virtual void onPurchaseButton();

    CurrencyStoreObject _item;
    StoreRowLook _look;
    rt::TextField* _currencyText = nullptr;
    rt::Container* _currencyContainer = nullptr;

private:
    std::string_view lookName() const;
    void showTimeLeft();
    void showPrice();

    ContainerButton* _purchaseButton = nullptr;
    rt::Image* _image = nullptr;
    rt::TextField *_title = nullptr, *_price = nullptr, *_discountPrice = nullptr,
                  *_discountPercent = nullptr;
    rt::TextField *_timeLeftText = nullptr, *_labelText = nullptr;
    rt::Container *_discountContainer = nullptr, *_discountPriceContainer = nullptr;
    rt::Container *_timeLeftContainer = nullptr, *_limitedTimeBadge = nullptr;
    rt::Group* _layoutGroup = nullptr;
    std::vector<RewardElement*> _tiles;
    rt::Handle _refresh;
};

class CurrencyStoreRowElement : public StoreRowElement {
public:
    CurrencyStoreRowElement(CurrencyStoreObject item, const std::string& layoutSuffix)
        : StoreRowElement("CurrencyStoreRowElement", "store_row_currency_element" + layoutSuffix,
                          std::move(item)) {}
};

class BundleStoreRowElement : public StoreRowElement {
public:
    BundleStoreRowElement(CurrencyStoreObject item, const std::string& layoutSuffix)
        : StoreRowElement("BundleStoreRowElement", "store_row_bundle_element" + layoutSuffix,
                          std::move(item)) {}

private:
    void setVisual() override;
};

// The sale of the running campaign. CRMManager handles a tap on its button.
class CRMStoreRowElement : public StoreRowElement {
public:
    CRMStoreRowElement(CurrencyStoreObject item, const std::string& layoutSuffix)
        : StoreRowElement("CRMStoreRowElement", "store_row_crm_element" + layoutSuffix, std::move(item)) {}

private:
    void setCoins() override;
    void onPurchaseButton() override;
};

}  // namespace game
