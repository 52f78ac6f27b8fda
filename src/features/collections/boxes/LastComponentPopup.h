#pragma once
#include "features/collections/CollectibleDefs.h"
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// After a box has given a component, sells the one component that its set still lacks.
class LastComponentPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "LastComponentPopup";

    struct Offer {
        rt::Value extraData;              // as returned by isDue()
        std::string last, second, third;  // ids of components; there may be no third
        rt::Action onClose;               // after a purchase, this waits until the component was revealed
        bool lastBox = false;
    };

    static rt::Value isDue();  // empty unless an offer is due; see promotions/CriteriaManager.cpp
    static bool offer(Offer);  // false if the catalogue has no price for it

    LastComponentPopup(Offer offer, AbstractStoreObject item)
        : UIBuilderPopup(NAME, "last_component_offer_popup"), _offer(std::move(offer)),
          _item(std::move(item)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onExitCallback() override;
    void show(rt::Container& slot, const std::string& componentId);
    void onBuy();

    Offer _offer;
    AbstractStoreObject _item;
    bool _isBought = false;
    rt::Container *_mainComponent = nullptr, *_secondaryComponent = nullptr, *_thirdComponent = nullptr;
    rt::TextField* _purchaseText = nullptr;
    rt::Image* _currencyIcon = nullptr;
    ContainerButton *_buyButton = nullptr, *_closeButton = nullptr;
};

}  // namespace game
