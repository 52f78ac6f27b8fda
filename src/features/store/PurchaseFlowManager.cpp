#include "features/store/PurchaseFlowManager.h"

#include "features/rewards/Rewards.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericImagePopup.h"

namespace game {

namespace {

class PurchaseItemPopUp : public UIBuilderPopup {
public:
    explicit PurchaseItemPopUp(rt::Value item)
        : UIBuilderPopup("PurchaseItemPopUp", "purchase_item_popup", BackKey::Closes),
          _item(std::move(item)) {}

private:
    void bind(rt::Binder& b) override {
        UIBuilderPopup::bind(b);
        b.need("header", _header);
        b.need("body", _body);
        b.need("image", _image);
        b.need("amount", _amount);
        b.need("price", _price);
        b.need("balance", _balance);
        b.need("buyButton", _buyButton);
        b.need("button_close", _button_close);
    }

    void init() override {
        UIBuilderPopup::init();
        const std::string name = _item["name"].toString();
        _header->setText(localized("booster_title_" + name));
        _body->setText(localized("booster_body_" + name));
        _image->setTexture(texture(rewardNamed(name, 1).asset), rt::Image::Fit::KeepSize);
        _amount->setText("x" + _item["amount"].toString());
        _price->setText(_item["cost"].toString());
        _balance->setText(
            Singleton::textManager().getText("coins_owned", Singleton::user().getCurrencyBalance("coins")));
        tap(_buyButton, [this] { buy(); });
        tap(_button_close, [this] { onExit(); });
    }

    void buy() {
        User& user = Singleton::user();
        _bought = user.spendCurrency(_item["cost"].toInt(), "coins");
        if (_bought) {
            user.adjustBooster(_item["type"].text(), _item["name"].text(), _item["amount"].toInt(),
                               User::Source::Purchased);
            return closePopUp();
        }
        closeThen([] {
            rt::make<GenericImagePopup>("coin", localized("coins_short_title"), localized("coins_short_body"))
                ->displayPopUp();
        });
    }

    void onExitCallback() override { bus().send(PurchaseFlowManager::PURCHASE_COMPLETE, _bought); }

    rt::Value _item;
    bool _bought = false;
    rt::Image* _image = nullptr;
    rt::TextField *_header = nullptr, *_body = nullptr, *_amount = nullptr, *_price = nullptr,
                  *_balance = nullptr;
    ContainerButton *_buyButton = nullptr, *_button_close = nullptr;
};

}  // namespace

void PurchaseFlowManager::build() {
    on(Singleton::notificationDispatcher(), PURCHASE_ITEM,
       [](const rt::Value& item) { rt::make<PurchaseItemPopUp>(item)->displayPopUp(); });
}

}  // namespace game
