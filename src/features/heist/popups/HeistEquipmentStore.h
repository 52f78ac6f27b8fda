#pragma once
#include "features/store/AbstractStoreObject.h"
#include "features/store/CountersAbove.h"
#include "ui/UIBuilderUIElement.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class Group;
}

namespace game {

class HeistManager;

// Sells bags for coins.
class HeistEquipmentStore : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HeistEquipmentStore";
    HeistEquipmentStore();

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;
    void addRows();
    void onCurrencyChanged();

    HeistManager& _heist;
    CountersAbove _counters;
    rt::TextField* _equipText = nullptr;
    rt::Group* _storeContainer = nullptr;
    rt::DisplayObject *_frame = nullptr, *_tiledBackground = nullptr;
    rt::DisplayObject *_equipBackground = nullptr, *_equipForeground = nullptr;  // at the frame's lower edge
    ContainerButton* _exitButton = nullptr;
};

class HeistEquipmentStoreRow : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "HeistEquipmentStoreRow";
    explicit HeistEquipmentStoreRow(AbstractStoreObject bundle);

private:
    void bind(rt::Binder&) override;
    void build() override;
    void buy();

    AbstractStoreObject _bundle;
    rt::TextField *_amountText = nullptr, *_priceText = nullptr;
    ContainerButton* _purchaseButton = nullptr;
};

}  // namespace game
