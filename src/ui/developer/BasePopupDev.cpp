#include "ui/developer/BasePopupDev.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {
namespace {

rt::Size stageSize() {
    return rt::runtime().stage().size();
}

rt::Point centreFor(const BasePopupDev& popup) {
    return {std::abs(stageSize().width - popup.width()) / 2,
            std::abs(stageSize().height - popup.height()) / 2};
}

}  // namespace

BasePopupDev::Motion BasePopupDev::TweenInFromRight(const BasePopupDev& popup) {
    return {{stageSize().width, centreFor(popup).y}, centreFor(popup)};
}

BasePopupDev::Motion BasePopupDev::TweenOutToLeft(const BasePopupDev& popup) {
    return {centreFor(popup), {-popup.width(), centreFor(popup).y}};
}

BasePopupDev::Motion BasePopupDev::TweenInFromBottom(const BasePopupDev& popup) {
    return {{centreFor(popup).x, stageSize().height}, centreFor(popup)};
}

BasePopupDev::Motion BasePopupDev::TweenOutToBottom(const BasePopupDev& popup) {
    return {centreFor(popup), {centreFor(popup).x, stageSize().height}};
}

rt::Ref<rt::DisplayObject> BasePopupDev::OverlayFactoryWithAlpha() {
    auto overlay = rt::make<rt::Quad>(1.f, 1.f, 0x000000);
    overlay->setAlpha(0.8f);
    return overlay;
}

void BasePopupDev::build() {
    Control::build();
    setSize(_size.width, _size.height);
    on(rt::runtime().stage(), rt::RESIZE, [this] { onResize(); });
}

void BasePopupDev::displayPopUp(rt::Action shown, MotionFunction motion) {
    if (parent()) return;
    bus().send(NotificationType::PAUSE_GAME);
    addPopUp();
    slide(motion(*this), std::move(shown));
}

void BasePopupDev::closePopUp(rt::Action closed, MotionFunction motion) {
    slide(motion(*this), [this, closed = std::move(closed)] {
        if (closed) closed();
        bus().send(NotificationType::RESUME_GAME);
        removePopUp();
    });
}

// The overlay is dark, so that texts are readable in a popup without a background skin.
void BasePopupDev::addPopUp() {
    if (parent()) return;
    rt::PopupLayer::current().addPopUp(rt::Ref(this), OverlayFactoryWithAlpha());
    center();
}

bool BasePopupDev::removeTopmost() {
    const auto popups = rt::PopupLayer::current().popups();
    const rt::Ref<BasePopupDev> topmost = popups.empty() ? nullptr : popups.back().as<BasePopupDev>();
    if (topmost) topmost->removePopUp();
    return bool(topmost);
}

void BasePopupDev::slide(const Motion& motion, rt::Action then) {
    _sliding.end();
    setPosition(motion.start);
    _sliding.tween(motion.durationSeconds).position(motion.end).then([then = std::move(then)] {
        if (then) then();
    });
}

void BasePopupDev::center() {
    setPosition(std::max(0.f, stageSize().width - width()) / 2,
                std::max(0.f, stageSize().height - height()) / 2);
}

void BasePopupDev::onResize() {
    center();
    invalidate();
}

void BasePopupDev::setBackgroundSkin(rt::Ref<rt::DisplayObject> skin) {
    if (skin == _backgroundSkin) return;
    if (_backgroundSkin) _backgroundSkin->removeFromParent();
    _backgroundSkin = std::move(skin);
    if (_backgroundSkin) addChildAt(*_backgroundSkin, 0);
    invalidate();
}

void BasePopupDev::arrange(rt::Size box) {
    if (_backgroundSkin) stretch(*_backgroundSkin, rt::Rect::of(box));
}

}  // namespace game
