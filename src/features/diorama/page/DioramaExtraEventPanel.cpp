#include "features/diorama/page/DioramaExtraEventPanel.h"

#include "features/heist/HeistManager.h"
#include "features/hub/badges/BadgesOrder.h"
#include "features/pages/MainMapConfigVO.h"
#include "features/promotions/CRMManager.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TimeFormat.h"

namespace game {

using namespace BadgesTypes;
using namespace NotificationType;

void DioramaExtraEventPanelUtil::init(std::string_view type) {
    on(bus(), FEATURED_EVENT_PANEL_PRESSED, [this](const std::string& pressed) {
        if (pressed == BADGE_TYPE_FOOD_TRUCK_WARS) _rivalHasCaptured = false;
    });
    if (type == BADGE_TYPE_FOOD_TRUCK_WARS) on(bus(), CAPTURE_ENEMY, [this] { _rivalHasCaptured = true; });
}

std::string_view DioramaExtraEventPanelUtil::getExtraEventPanelLayout(std::string_view type) {
    return type == BADGE_TYPE_SALE ? "diorama_sale_featured_panel" : "diorama_featured_panel";
}

bool DioramaExtraEventPanelUtil::shouldDisappear(std::string_view type) {
    return type != BADGE_TYPE_HEIST;  // when the heist's time is up, a free run is ready
}

bool DioramaExtraEventPanelUtil::shouldShowNotification(std::string_view type) const {
    return type == BADGE_TYPE_HEIST ? Singleton::heistManager().isFreeEquipmentAvailable()
                                    : _rivalHasCaptured;
}

rt::Ref<IBadge> DioramaExtraEventPanelUtil::getBadgePressedCallback(const BadgesOrder& order,
                                                                    std::string_view type) {
    const bool hasArt =
        type == BADGE_TYPE_HEIST || type == BADGE_TYPE_SALE || type == BADGE_TYPE_FOOD_TRUCK_WARS;
    return hasArt ? order.getBadge(type) : nullptr;
}

std::string DioramaExtraEventPanel::featuredType() {
    return MainMapConfigVO::get()->featuredPanel["type"].toString();
}

DioramaExtraEventPanel::DioramaExtraEventPanel(const BadgesOrder& order)
    : UIBuilderUIElement(NAME, DioramaExtraEventPanelUtil::getExtraEventPanelLayout(featuredType()),
                         Scaling::ToParent),
      _badge(DioramaExtraEventPanelUtil::getBadgePressedCallback(order, _type)) {}

void DioramaExtraEventPanel::bind(rt::Binder& b) {
    b.need("button", _button);
    b.need("background", _background);
    b.maybe("timerText", _timerText);
    b.maybe("timerBg", _timerBg);
    b.maybe("notification", _notification);
}

void DioramaExtraEventPanel::build() {
    UIBuilderUIElement::build();
    setVisible(inited());
    if (!inited()) return;
    _util->init(_type);
    showArt();
    tap(_button, [this] {
        _badge->onBadgeClicked();
        bus().send(FEATURED_EVENT_PANEL_PRESSED, _type);
        onTimerUpdate();
    });
    if (_type == BADGE_TYPE_SALE)
        on(bus(), REFRESH_CRM_SALE_BADGE,
           [this] { setVisible(Singleton::crmManager().isSaleBadgeAvailable()); });
    on(bus(), DEACTIVATE, [this] { _timer.end(); });
    on(bus(), ACTIVATE, [this] { startTimer(); });
    startTimer();
    onTimerUpdate();
}

void DioramaExtraEventPanel::showArt() {
    for (const auto& art : _background->children()) art->setVisible(art->name() == _type);
    if (_type != BADGE_TYPE_HEIST) return;
    const HeistManager& heist = Singleton::heistManager();
    for (const auto& skin : part<rt::Container>(*_background, "skins").children())
        skin->setVisible(skin->name() == heist.heistConfigVO()->heistSkin && heist.isSkinAvailable());
}

void DioramaExtraEventPanel::startTimer() {
    _timer.end();
    if (_timerText) _timer.every(1, [this] { onTimerUpdate(); });
}

void DioramaExtraEventPanel::onTimerUpdate() {
    const double seconds = _badge->getTimeLeft() / (_type == BADGE_TYPE_HEIST ? 1 : 1000);
    const bool isOver = seconds < 0;
    setMark(isOver || _util->shouldShowNotification(_type));
    for (rt::DisplayObject* time : std::initializer_list<rt::DisplayObject*>{_timerText, _timerBg})
        if (time) time->setVisible(!isOver);
    if (_timerText && !isOver) _timerText->setText(TimeFormat::formatTimeAbvSimplified(seconds));
    if (isOver && _util->shouldDisappear(_type)) setVisible(false);
}

void DioramaExtraEventPanel::setMark(bool shown) {
    if (_notification) _notification->setVisible(shown);
}

}  // namespace game
