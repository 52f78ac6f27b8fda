#pragma once
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxStoreSuper.h"

namespace game {

class PrizeCycle;

// The player's balance of the currency that a box costs, and a button to get more of it.
class BoxStoreBuyElement : public UIBuilderUIElement {
public:
    // Without `buy` the button calls `onBuyMore`.
    explicit BoxStoreBuyElement(BoxStoreItemVO box, rt::Action buy = nullptr)
        : UIBuilderUIElement("BoxStoreBuyElement", "collection_store_buy", Scaling::ToParent),
          _boxData(std::move(box)), _buy(std::move(buy)) {}

    static void onBuyMore(std::string_view currency, int minimumNeeded = 0);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showBalance();

    BoxStoreItemVO _boxData;
    rt::Action _buy;
    rt::Image* _icon = nullptr;
    rt::TextField* _amount = nullptr;
    rt::DisplayObject* _addButton = nullptr;
};

// The details of one box, with the button that buys it. The panel reuses this one object for every box.
class BoxStoreConfirmation : public BoxStoreSuper {
public:
    static constexpr rt::Message<> BOX_EVENT_CLICKED{"boxEventClicked"};
    static constexpr std::array<std::string_view, 5> purchaseable{"coins", "uranium", "life", "rainbow",
                                                                  "plus_extra_moves"};
    static constexpr std::array<std::string_view, 2> eventable{"keys", "coal"};

    BoxStoreConfirmation()
        : BoxStoreSuper("BoxStoreConfirmation", "collection_store_purchase_confirmation") {}

    void init(const BoxStoreItemVO&) override;
    void reInit();
    void hide();

private:
    void bind(rt::Binder&) override;
    void describe(rt::Container& body);
    void offerPurchase(rt::Container& body);
    void showPrizes(rt::Container& body);
    void showBalance();
    void onBuyMore() const;
    void onPurchase(BoxOpening::Offer);

    rt::Ref<PrizeCycle> _prizeCycle;
    rt::Container *_hudElementContainer = nullptr, *_purchasable_currency = nullptr,
                  *_nonpurchasable_currency = nullptr, *_componentsListRow = nullptr, *_prizeTiles = nullptr;
    rt::DisplayObject *_componentBackground = nullptr, *_uniqueComponent = nullptr;
    rt::Image* _uniqueComponentImage = nullptr;
    rt::Scope _buttons{*this};
};

}  // namespace game
