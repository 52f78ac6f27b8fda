#pragma once
#include "features/album/AlbumConfig.h"
#include "features/album/StickerDef.h"
#include "features/loading/SceneLease.h"
#include "features/store/CountersAbove.h"
#include "ui/popups/UIBuilderPopup.h"

namespace rt {
class TextField;
}

namespace game {

class ToasterMessageElement;

// Sells the holo twin of a sticker for gems, once the player has enough copies of the sticker.
class HoloConvertPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "HoloConvertPopup";
    explicit HoloConvertPopup(const StickerDef& sticker)
        : UIBuilderPopup(NAME, "sticker_holo_convert_popup", BackKey::Closes), _sticker(sticker) {}

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override { _topBar.show(*this, "holo"); }
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    ToasterMessageElement* shortage() const;  // tells what the player lacks; null if they can buy
    void showToaster();
    void onOkButton();
    void handlePurchaseComplete(bool bought);

    const StickerDef& _sticker;
    rt::Ref<SceneLease> _pictures;
    HoloConversion _conversion;
    bool _awaitsAnswer = false;
    CountersAbove _topBar;
    ToasterMessageElement *_copiesWarning = nullptr, *_uraniumWarning = nullptr;
    rt::Container *_toasterPlaceholder = nullptr, *_toasterPlaceholder2 = nullptr;
    rt::DisplayObject *_okButton = nullptr, *_closeButton = nullptr, *_imageButtonGray = nullptr;
    rt::TextField *_amountText = nullptr, *_costText = nullptr;
    rt::Image *_normalImage = nullptr, *_holoImage = nullptr;
};

}  // namespace game
