#pragma once
#include "features/store/BundlePurchase.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class Group;
}

namespace game {

// A bundle on offer below the pregame popup. After its purchase it disappears and calls `bought`.
class FTWBottomOfferElement : public UIBuilderUIElement {
public:
    FTWBottomOfferElement(const rt::Value& pregameOffer, bool isHard, std::function<void()> bought)
        : UIBuilderUIElement("FTWBottomOfferElement", "ftw_revamp_bottom_offer_element", Scaling::ToParent),
          _sku(pregameOffer["sku"].toString()), _isHard(isHard), _bought(std::move(bought)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void showGoods();

    std::string _sku;
    bool _isHard;
    std::function<void()> _bought;
    rt::Ref<BundlePurchase> _purchase;

    rt::Image *_background = nullptr, *_glow = nullptr;
    rt::Group* _rewardsLayout = nullptr;
    ContainerButton* _purchaseButton = nullptr;
    rt::TextField *_priceText = nullptr, *_originalPriceText = nullptr;
};

}  // namespace game
