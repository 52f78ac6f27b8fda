#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// Sells a bundle, below the older popup that opens before a level. Disappears once the payment begins.
class PregameOfferElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "PregameOfferElement";
    explicit PregameOfferElement(rt::Action gone)
        : UIBuilderUIElement(NAME, "pregame_offer_element", Scaling::ToParent), _gone(std::move(gone)) {}

    void init(const CurrencyStoreObject& bundle);

private:
    void bind(rt::Binder&) override;
    void showGoods(const CurrencyStoreObject&);
    void buy(const CurrencyStoreObject&);

    rt::Action _gone;
    std::array<rt::Container*, 6> _bundleLayouts{};  // for one to six goods
    rt::TextField *_purchaseText = nullptr, *_coinsAmount = nullptr, *_bestValueText = nullptr;
    rt::Container* _coinsContainer = nullptr;
    ContainerButton* _purchaseButton = nullptr;
};

}  // namespace game
