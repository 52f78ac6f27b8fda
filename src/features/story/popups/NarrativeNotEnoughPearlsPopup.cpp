#include "data/StringUtil.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/story/model/NarrativeConfigVO.h"
#include "features/story/popups/StoryPopup.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

// Sends the reader to a level, or sells the pearls that are missing.
class NarrativeNotEnoughPearlsPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeNotEnoughPearlsPopup";
    explicit NarrativeNotEnoughPearlsPopup(int minAmountNeeded)
        : StoryPopup(NAME,
                     NarrativeSettings::get().notEnoughtPearlsWithoutBuyButton
                         ? "narrative_not_enough_pearls_not_buy"
                         : "narrative_not_enough_pearls",
                     BackKey::Closes),
          _pearls(Singleton::storeManager().getStoreItem(StoreManager::PEARLS, StoreManager::PEARLS)) {
        if (_pearls) _pearls->amount = minAmountNeeded;
    }

private:
    void bind(rt::Binder& b) override {
        StoryPopup::bind(b);
        b.need("nextButton", _nextButton);
        b.need("exitButton", _exitButton);
        b.maybe("buyButton", _buyButton);
        b.maybe("adsButton", _adsButton);
        b.maybe("textAds", _textAds);
        b.maybe("textNormal", _textNormal);
        b.maybe("coinsText", _coinsText);
    }

    void init() override {
        StoryPopup::init();
        tap(_nextButton, goAndPlay);
        tap(_exitButton, [this] { closePopUp(); });
        if (_adsButton) _adsButton->setVisible(false);
        if (_textAds) _textAds->setVisible(false);
        if (_buyButton) _buyButton->setVisible(_pearls.has_value());
        if (!_pearls) return;
        if (_coinsText) _coinsText->setText(std::to_string(_pearls->price()));
        if (_textNormal) _textNormal->setText(rt::StringUtil::replace(_textNormal->text(), _pearls->amount));
        // Closes first, so that this popup does not hide a store that opens for the missing coins.
        tap(_buyButton,
            [this] { closeThen([item = *_pearls] { Singleton::purchaseFlowManager().buy(item); }); });
    }

    std::optional<AbstractStoreObject> _pearls;
    ContainerButton *_nextButton = nullptr, *_exitButton = nullptr, *_buyButton = nullptr,
                    *_adsButton = nullptr;
    rt::TextField *_textAds = nullptr, *_textNormal = nullptr, *_coinsText = nullptr;
};

const PopupClasses::Entry ENTRY{NarrativeNotEnoughPearlsPopup::NAME, [](const PopupContext& context) {
                                    return rt::make<NarrativeNotEnoughPearlsPopup>(context.amount);
                                }};

}  // namespace
}  // namespace game
