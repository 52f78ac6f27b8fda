#include "features/diorama/timed/DioramaStickerPackBarElement.h"

#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/diorama/page/ProgressionButton.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/timed/DioramaMenuDEVPopup.h"
#include "features/diorama/timed/FTUEDiorama.h"
#include "features/diorama/timed/StickersPack.h"
#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

using namespace NotificationType;
using Bar = DioramaStickerPackBarElement;

int price() {
    return Singleton::dioramaManager().getStickersPack().stickerPackPrice();
}

}  // namespace

void Bar::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("fillbarScale", _fillbarScale);
    b.need("amountText", _amountText);
    b.need("mainText", _mainText);
    b.need("mainTextShadow", _mainTextShadow);
    b.need("button", _button);
    b.need("blue", _blue);
    b.need("yellow", _yellow);
    b.need("starPack", _starPack);
    b.need("mysteryPack", _mysteryPack);
    b.need("devTool", _devTool);
    b.need("devToolMenu", _devToolMenu);
}

void Bar::build() {
    UIBuilderUIElement::build();
    _shownStars = ProgressionButton::starsLanded();
    _fillbarScale->setScaleX(0);
    fillTo(_shownStars > 0 ? Motion::Animated : Motion::None);
    checkPackImage();

    on(bus(), STAR_ANIMATION_COMPLETE, [this] {
        _shownStars = std::min(_shownStars + 1, price());
        playLayoutTweens("onStar");
        fillTo(Motion::Animated);
    });
    on(bus(), CURRENCY_UPDATED, [this] { showBalance(); });
    on(bus(), DIORAMA_NEW_ID, [this] { showBalance(); });
    on(bus(), DIORAMA_PURCHASE_COMPLETE, [this] { checkPackImage(); });
    for (const auto& itsTime : {DIORAMA_COMPLETED, DIORAMA_TIME_UP})
        on(bus(), itsTime, [this] { checkPackImage(); });
    on(bus(), DIORAMA_UNLOCK_STICKER, [this] {
        showCount(false);
        checkPackImage();
    });
    tap(_button, [] {
        rt::make<FTUEDioramaNoTutorial>()->displayPopUp();
        playSound("hm_sfx_basic_attack");
    });
    addDeveloperTools();
}

void Bar::showBalance() {
    _shownStars = std::min(ProgressionButton::starsLanded(), price());
    checkPackImage();
    fillTo(Motion::Animated);
}

void Bar::fillTo(Motion motion) {
    const bool full = _shownStars >= price();
    const float share = full ? 1 : float(_shownStars) / float(price());
    rt::stopTweens(*_fillbarScale);
    if (motion == Motion::Animated)
        tween(*_fillbarScale, 0.25).scaleX(share);
    else
        _fillbarScale->setScaleX(share);
    showCount(full);
    if (full) playLayoutTweens("onFull");
}

void Bar::showCount(bool full) {
    _amountText->setText(full ? localized("full")
                              : std::to_string(_shownStars) + "/" + std::to_string(price()));
    _yellow->setVisible(full);
    _blue->setVisible(!full);
}

void Bar::checkPackImage() {
    const bool mystery = Singleton::dioramaManager().isMysteryPack();
    for (rt::TextField* name : {_mainText, _mainTextShadow})
        name->setText(localized(mystery ? "snapshot_extrapack" : "snapshot_starpack"));
    _starPack->setVisible(!mystery);
    _mysteryPack->setVisible(mystery);
}

void Bar::addDeveloperTools() {
    const bool developer = Singleton::user().devMenusEnabled();
    _devToolMenu->setVisible(developer);
    _devTool->setVisible(developer && Singleton::localPersist().localData().dioramaTools);
    if (!developer) return;
    on(bus(), DIORAMA_TOOLS_ON, [this] { _devTool->setVisible(true); });
    on(bus(), DIORAMA_TOOLS_OFF, [this] { _devTool->setVisible(false); });
    on(bus(), DIORAMA_TOOL_STARS, [this](bool more) {
        if (more) return addStars(1);
        [[maybe_unused]] const bool hadOne = Singleton::user().spendCurrency(1, "stars");
    });
    tap(_devTool, [this] { addStars(price()); });
    tap(_devToolMenu, [] { rt::make<DioramaMenuDEVPopup>()->addPopUp(); });
}

void Bar::addStars(int stars) {
    Singleton::user().addCurrency(stars, "stars", User::Source::Earned);
    if (_shownStars >= price())
        bus().send(DIORAMA_ANIMATION_COMPLETE, DioramaAnimationOrder::WIN_LEVEL_ANIMATION);
}

}  // namespace game
