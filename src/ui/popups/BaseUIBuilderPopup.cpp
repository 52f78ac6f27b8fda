#include "ui/popups/BaseUIBuilderPopup.h"

#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/touch/Input.h"
#include "services/bus/StoreNotifications.h"
#include "services/sound/Sounds.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

namespace {

constexpr rt::Logger LOG = rt::getLogger("Popup");
constexpr rt::Color OVERLAY_COLOR = 0x140636;
constexpr float OVERLAY_ALPHA = 0.68f;
constexpr float ALPHA_AS_IT_GOES = 0.6f;  // factor for the overlay's alpha while its popup slides out

double lengthOf(const TweenRecord& record) {
    return record.delay + record.durationSeconds;
}

void keepVignetteInFront() {
    for (const auto& shown : rt::PopupLayer::current().popups()) {
        const auto popup = shown.as<BaseUIBuilderPopup>();
        if (!popup || popup->kind() != BaseUIBuilderPopup::Kind::Vignette) continue;
        return rt::PopupLayer::current().bringToFront(*popup);
    }
}

}  // namespace

BaseUIBuilderPopup::BaseUIBuilderPopup(rt::Name popupName, std::string_view layoutName, BackKey backKey,
                                       Modality modality)
    : UIBuilderContainer(popupName, layoutName), _backKey(backKey), _modality(modality) {
    Singleton::popUpManager();  // so that it receives "force_close_popups" before any popup does
}

// ---- opening ----

void BaseUIBuilderPopup::pushToQueue(rt::Action shown, TweenMotion motion, OverlayFactory overlay) {
    _actionCallback = std::move(shown);
    _tweenMotion = std::move(motion);
    _overlay = std::move(overlay);
    FLPopUpManager::pushToQueue(*this);
}

void BaseUIBuilderPopup::insertFirstInQueue(rt::Action shown, TweenMotion motion) {
    _actionCallback = std::move(shown);
    _tweenMotion = std::move(motion);
    FLPopUpManager::pushToQueue(*this, FLPopUpManager::Place::Front);
}

void BaseUIBuilderPopup::forceInsertFirstInQueue(rt::Action shown, TweenMotion motion) {
    _actionCallback = std::move(shown);
    _tweenMotion = std::move(motion);
    FLPopUpManager::forceInsertFirstQueue(*this);
}

void BaseUIBuilderPopup::displayPopUp(rt::Action shown) {
    if (_state != State::Waiting) return;
    const rt::Ref<BaseUIBuilderPopup> self(this);
    _state = State::Open;
    if (shown) _actionCallback = std::move(shown);
    trackOpen();
    if (!initOrRefuse()) return;
    bus().send(NotificationType::DISPLAY_POPUP);
    playSound(Sounds::SOUND_POPUP_OPEN);
    if (_state == State::Closed) return;

    addToPopupLayer();
    centerPopup();
    postInit();
    if (isClosing()) return;
    _whileOpen.on(rt::runtime().stage(), rt::RESIZE, [this] { onStageResize(); });
    const TweenRecords records = _tweenMotion ? _tweenMotion(*this) : TweenInFromTop(*this);
    if (rt::DisplayObject* overlay = rt::PopupLayer::current().overlayOf(*this)) {
        const float dusk = std::min(rt::PopupLayer::current().takeDusk(), overlay->alpha());
        tween(*overlay, TWEEN_DURATION_SECONDS).from(rt::Property::Alpha, dusk);
    }
    runTweens(records, [this] { onDisplayPopUpTweenComplete(std::move(_actionCallback)); });
    if (_kind != Kind::Vignette) keepVignetteInFront();
}

bool BaseUIBuilderPopup::initOrRefuse() {
    try {
        init();
        return true;
    } catch (const std::exception& error) {
        LOG.error("%s cannot be shown. %s", getPopupName().text(), error.what());
        onExit();
        BaseUIBuilderPopup::closePopUp();
        return false;
    }
}

void BaseUIBuilderPopup::init() {
    loadLayout();
    _sprite->setScale(determineScale());
    _whileOpen.on(bus(), NotificationType::FORCE_CLOSE_POPUPS, [this] { onExit(); });
}

void BaseUIBuilderPopup::addToPopupLayer() {
    rt::Ref<rt::DisplayObject> overlay;
    if (_modality == Modality::Modal) {
        overlay = _overlay ? _overlay() : OverlayFactoryWithAlpha();
        rt::runtime().input().cancelTouches();  // a second finger may rest on another button
    }
    rt::PopupLayer::current().addPopUp(rt::Ref<rt::DisplayObject>(this), std::move(overlay));
}

void BaseUIBuilderPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    if (shown) shown();
}

// Centres the layout alone, so that additions such as particles or a cover do not move the popup.
void BaseUIBuilderPopup::centerPopup() {
    const rt::Point middle = rt::Rect::of(rt::runtime().stage().size()).center();
    const rt::Point position = _sprite ? middle - _sprite->bounds().center() : middle;
    setPosition(std::round(position.x), std::round(position.y));
}

void BaseUIBuilderPopup::onStageResize() {
    rt::stopTweens(*this);
    if (_sprite) _sprite->setScale(determineScale());
    centerPopup();
}

rt::Ref<rt::DisplayObject> BaseUIBuilderPopup::OverlayFactoryWithAlpha() {
    return makeOverlay(OVERLAY_ALPHA);
}

rt::Ref<rt::DisplayObject> BaseUIBuilderPopup::makeOverlay(float alpha) {
    auto overlay = rt::make<rt::Quad>(100, 100, OVERLAY_COLOR);
    overlay->setAlpha(alpha);
    overlay->setName(OVERLAY_NAME);
    return overlay;
}

// ---- closing ----

void BaseUIBuilderPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isClosing()) return;
    const rt::Ref<BaseUIBuilderPopup> self(this);
    _state = State::Closing;
    setTouchable(false);
    send(CLOSE_POPUP);
    _whileOpen.end();

    const TweenRecords records = !parent() ? TweenRecords()
                                 : motion  ? motion(*this)
                                           : TweenOutToBottom(*this);
    if (records.empty()) {
        onClosePopUpTweenComplete(std::move(closed));
    } else {
        for (const TweenRecord& record : records) runTween(record);
        const double seconds = lengthOf(records.back());
        if (auto* overlay = rt::PopupLayer::current().overlayOf(*this))
            tween(*overlay, seconds).alpha(overlay->alpha() * ALPHA_AS_IT_GOES);
        after(seconds,
              [this, closed = std::move(closed)]() mutable { onClosePopUpTweenComplete(std::move(closed)); });
    }
    bus().send(NotificationType::CHECK_CRM_POPUPS);
}

void BaseUIBuilderPopup::onClosePopUpTweenComplete(rt::Action closed) {
    _state = State::Closed;
    FLPopUpManager::popFromQueue(*this);
    dispose();
    if (closed) closed();
    onExitCallback();
    bus().send(NotificationType::CLOSE_POPUP);
}

void BaseUIBuilderPopup::onExitCallback() {
    if (const rt::Action callback = std::move(_onExitCallback)) callback();
}

// ---- tweens ----

void BaseUIBuilderPopup::runTweens(const TweenRecords& records, rt::Action then) {
    for (const TweenRecord& record : records) runTween(record);
    if (!then) return;
    if (records.empty()) return then();
    after(lengthOf(std::ranges::max(records, {}, lengthOf)), std::move(then));
}

void BaseUIBuilderPopup::runTween(const TweenRecord& record) {
    using enum rt::Property;
    rt::Tween& motion =
        tween(*record.tweenObject, record.durationSeconds).delay(record.delay).ease(record.ease);
    const auto move = [&](rt::Property property, std::optional<float> start, std::optional<float> end) {
        if (start) rt::setProperty(*record.tweenObject, property, *start);
        if (end) motion.to(property, *end);
    };
    move(X, record.startX, record.endX);
    move(Y, record.startY, record.endY);
    move(ScaleX, record.startScaleX, record.endScaleX);
    move(ScaleY, record.startScaleY, record.endScaleY);
    move(Alpha, {}, record.endAlpha);
}

}  // namespace game
