#pragma once
#include "features/store/AbstractStoreObject.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class Group;
}

namespace game {

// Shows the helicopter's offer once more when the player gives up in the older out-of-moves popup.
class AreYouSureZivuzodedu : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "AreYouSureZivuzodedu";
    AreYouSureZivuzodedu(CurrencyStoreObject offer, rt::Action accept, rt::Action giveUp)
        : UIBuilderPopup(NAME, "zivuzodedu_areyousure"), _offer(std::move(offer)), _accept(std::move(accept)),
          _giveUp(std::move(giveUp)) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showGoods();
    void answer(const rt::Action&);

    CurrencyStoreObject _offer;
    rt::Action _accept, _giveUp;
    rt::Group* _rewards = nullptr;
    rt::TextField* _priceText = nullptr;
    ContainerButton *_continueButton = nullptr, *_giveUpButton = nullptr;
};

}  // namespace game
