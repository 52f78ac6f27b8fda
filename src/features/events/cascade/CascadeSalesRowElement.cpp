#include "features/events/cascade/CascadeSalesRowElement.h"

#include "features/events/cascade/CascadeSalesPurchaseController.h"
#include "features/events/cascade/CascadeSalesTracking.h"
#include "features/events/cascade/FrameReels.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/RewardsTooltip.h"
#include "features/store/StoreUtils.h"
#include "runtime/controls/Group.h"
#include "services/sound/SoundIds.h"
#include "services/texts/TextManager.h"
#include "ui/effects/Lightning.h"
#include "ui/effects/particles/ParticleCreator.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

static constexpr double LIGHT_SECONDS = 1.5, TEXT_SECONDS = 0.5, STRIKE_SECONDS = 1;
static constexpr double LOCK_SECONDS = 1, LOCK_DELAY = 0.2, LAG_SECONDS = 0.5;
static constexpr float LOCK_FALL = 250, LOCK_SLIDE = 70, LAG = 100, BOLT_SCALE = 1.5f;

CascadeSalesRowElement::CascadeSalesRowElement(CascadeSalesRowObjectVO offer, std::string_view mainLayout,
                                               rt::Container& inFront, rt::Action bought)
    : UIBuilderUIElement("CascadeSalesRowElement", CascadeSalesConfigVO::get()->layouts.element,
                         Scaling::ToParent),
      _offer(std::move(offer)), _mainLayout(mainLayout), _inFront(inFront), _bought(std::move(bought)) {}

void CascadeSalesRowElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("layoutGroupMain", _layoutGroupMain);
    b.need("infoContainer", _infoContainer);
    b.need("highlight", _highlight);
    b.maybe("gift", _gift);
    b.need("saleButton", _saleButton);
    b.need("infoButton", _infoButton);
    b.need("textButtonUnlocked", _textButtonUnlocked);
    b.need("textButtonLocked", _textButtonLocked);
    b.need("lock", _lock);
    b.need("bundleImage", _bundleImage);
    b.need("buttonGreen", _buttonGreen);
    b.need("leftLighting", _left.place);
    b.need("rightLighting", _right.place);
}

void CascadeSalesRowElement::build() {
    UIBuilderUIElement::build();
    for (Side* side : {&_left, &_right}) {
        const bool isLeft = side == &_left;
        side->place->setAlpha(0);
        side->glow = side->place->find<rt::Image>("glow");
        side->bolt = &side->place->add<Lightning>(Lightning::BLUE,
                                                  isLeft ? Lightning::Side::Left : Lightning::Side::Right);
        side->bolt->setScale(BOLT_SCALE);
    }
    _padlock = &_lock->add<LockFrameReel>();
    for (rt::DisplayObject* lit :
         std::initializer_list<rt::DisplayObject*>{_highlight, _buttonGreen, _textButtonLocked})
        lit->setAlpha(0);
    if (_gift) _gift->setVisible(!_offer.isPriced());
    showPrice();
    showRewards();
    _saleButton->setTouchable(false);
    tap(_saleButton, [this] { onBuy(); });
    tap(_infoButton, [this] { showTooltip(); });
}

void CascadeSalesRowElement::showPrice() {
    const std::string price = _offer.isPriced() ? StoreUtils::GetStoreValue(_offer.sku, _offer.pricePerUnit)
                                                : Singleton::textManager().getText("free", "");
    _textButtonUnlocked->setText(price);
    _textButtonLocked->setText(price);
}

void CascadeSalesRowElement::showRewards() {
    const int most = std::max(CascadeSalesConfigVO::get()->maxElementsInRow, 1);
    if (std::ssize(_offer.rewards) > most) return RewardElement::showIcon(*_bundleImage, _offer.asset);

    _infoContainer->setVisible(false);
    _layoutGroupMain->setArrangement(
        {.kind = rt::Arrangement::Horizontal, .hAlign = rt::HAlign::Center, .vAlign = rt::VAlign::Center});
    // A picture as wide as the whole group would be higher than the row.
    const float width = (_layoutGroupMain->width() - 1) / float(std::max(most, 2));
    for (const RewardDef& reward : _offer.rewards)
        _layoutGroupMain->add<RewardElement>(reward, RewardElement::Options{.startAnimated = true})
            .scaleToWidth(width);
}

void CascadeSalesRowElement::onBuy() {
    CascadeSalesTracking::trackPopupClick(_mainLayout, "purchase");
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    _saleButton->setTouchable(false);
    Singleton::service<CascadeSalesPurchaseController>().buyCascadeSalesObject(
        _offer, guarded([this] { _bought(); }), guarded([this] { _saleButton->setTouchable(true); }));
}

void CascadeSalesRowElement::showTooltip() {
    CascadeSalesTracking::trackPopupClick(_mainLayout, "tooltip");
    std::exchange(_tooltip, nullptr).with([](rt::DisplayObject& open) { open.removeFromParent(); });
    _tooltip = _inFront.parent()->add<RewardsTooltip>(_offer.rewards, *_infoButton, 20.f);
}

// ---- animation ----

void CascadeSalesRowElement::unlock() {
    setName(OPEN_ROW);
    if (_lock) _lock->setVisible(false);
    _saleButton->setTouchable(true);
    tween(*_highlight, LIGHT_SECONDS).alpha(1);
    tween(*_buttonGreen, LIGHT_SECONDS).alpha(1);
    crossFadeTexts();
}

void CascadeSalesRowElement::crossFadeTexts() {
    tween(*_textButtonLocked, TEXT_SECONDS).alpha(1).ease(rt::ease::CircIn);
    tween(*_textButtonUnlocked, TEXT_SECONDS).alpha(0).ease(rt::ease::CircOut);
}

void CascadeSalesRowElement::unlockPad() {
    crossFadeTexts();
    strike(_left, -1);
    strike(_right, 1);
    rt::Container* lock = std::exchange(_lock, nullptr);
    if (!lock) return;

    const rt::Point place = _inFront.globalToLocal(lock->localToGlobal());
    auto& sparks = _inFront.add<ParticleCreator>();
    sparks.setPosition(place);
    sparks.executePresetEffects();
    _inFront.addChild(*lock);
    lock->setPosition(place);
    lock->setScale(scale());
    _padlock->play();
    playSound(SoundIds::SOUND_TIMELOCKS_CLEAR);
    tween(*_padlock, LOCK_SECONDS).delay(LOCK_DELAY).x(LOCK_SLIDE);
    tween(*lock, LOCK_SECONDS)
        .delay(LOCK_DELAY)
        .by(rt::Property::Y, LOCK_FALL)
        .ease(rt::ease::back(rt::ease::In, 10))
        .then([lock, sparks = rt::Weak<ParticleCreator>(sparks)] {
            lock->removeFromParent();
            sparks.with([](ParticleCreator& ended) { ended.removeFromParent(); });
        });
}

void CascadeSalesRowElement::strike(const Side& side, int direction) {
    side.place->setAlpha(1);
    tween(*side.place, STRIKE_SECONDS).by(rt::Property::X, 150.f * float(direction));
    side.bolt->play();
    tween(*side.bolt, STRIKE_SECONDS).from(rt::Property::Alpha, 1).alpha(0).ease(rt::ease::Linear);
    if (side.glow) {
        side.glow->setScale(0.75f);
        tween(*side.glow, STRIKE_SECONDS).delay(LOCK_DELAY).alpha(0).scale(0).ease(rt::ease::CircOut);
    }
}

void CascadeSalesRowElement::stayBehind() {
    rt::Timeline& lag = timeline();
    lag.wait(0.2);
    lag.append(*_sprite, LAG_SECONDS).y(LAG).ease(rt::ease::QuadIn);
    lag.append(*_sprite, LAG_SECONDS).y(0).ease(rt::ease::QuadOut);
}

}  // namespace game
