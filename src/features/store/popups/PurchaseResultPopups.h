#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Thanks the player for a delivered purchase. However it is closed, it sends "purchaseSuccessPopupClose".
class PurchaseCompletePopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PurchaseCompletePopup";

    explicit PurchaseCompletePopup(std::string picture = {})  // if empty, shows a shopping bag
        : UIBuilderPopup(NAME, "purchase_complete_screen", BackKey::Closes), _picture(std::move(picture)) {}
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;

    std::string _picture;
    rt::Image* _goods = nullptr;
    ContainerButton* _buybutton = nullptr;
};

class PurchaseFailPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "PurchaseFailPopup";
    PurchaseFailPopup() : UIBuilderPopup(NAME, "purchase_fail") {}

private:
    void bind(rt::Binder&) override;
    void init() override;

    ContainerButton* _okButton = nullptr;
};

}  // namespace game
