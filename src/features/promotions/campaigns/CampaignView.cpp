#include "features/promotions/campaigns/CampaignView.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"

namespace game {

static constexpr rt::Size PHONE{640, 1136};  // the screen for which the server's popups are made
static constexpr float OVERLAY_ALPHA = 0.8f;
static constexpr double FADE_SECONDS = 0.2;

void CampaignView::build() {
    Object::build();
    _layer->setName("campaign");
    _waiting.on(*_popup, gs::PopupEvent::POPUP_LOAD_FAILED, [this] { _failed(); });
    if (_popup->isLoaded()) return show();
    _waiting.on(*_popup, gs::PopupEvent::POPUP_LOADED, [this] { show(); });
    _waiting.after(LONGEST_WAIT, [this] { _failed(); });
}

void CampaignView::ending() {
    if (_overlay && isInView()) rt::PopupLayer::current().leaveDusk(rt::Ref<rt::DisplayObject>(_overlay));
    _layer->dispose();
    _popup->dispose();
}

void CampaignView::show() {
    _waiting.end();
    rt::Stage& stage = rt::runtime().stage();
    if (_kind == Kind::Popup) {
        _overlay = &_layer->add<rt::Quad>(1.f, 1.f, 0u);
        _overlay->setAlpha(OVERLAY_ALPHA);
        tween(*_overlay, FADE_SECONDS)
            .from(rt::Property::Alpha, std::min(rt::PopupLayer::current().takeDusk(), OVERLAY_ALPHA));
    }
    _layer->addChild(_popup->displayObject());
    // A badge belongs to home, so it lies below everything that covers the screens.
    stage.addChildAt(*_layer, _kind == Kind::Badge ? std::min(1, stage.numChildren()) : stage.numChildren());
    layOut();
    on(stage, rt::RESIZE, [this] { layOut(); });
}

// In a wide window the home page is as narrow as on a phone, in the middle, and so is the campaign.
void CampaignView::layOut() {
    const rt::Size stage = rt::runtime().stage().size();
    const float scale = std::min(stage.width / PHONE.width, stage.height / PHONE.height),
                width = scale * PHONE.width;
    rt::DisplayObject& popup = _popup->displayObject();
    popup.setScale(scale);
    if (_overlay) _overlay->setSize(stage.width, stage.height);
    if (_kind == Kind::Badge && !_place.badge) return popup.setPosition(0, stage.height - popup.height());
    if (_kind == Kind::Badge) popup.setScale(scale * width * _place.badgeWidth / popup.width());
    const rt::Point centre = _kind == Kind::Badge ? *_place.badge : _place.centre;
    popup.setPosition(stage.width / 2 + (centre.x - 0.5f) * width - popup.width() / 2,
                      centre.y * stage.height - popup.height() / 2);
}

}  // namespace game
