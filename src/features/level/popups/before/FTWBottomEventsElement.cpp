#include "features/level/popups/before/FTWBottomEventsElement.h"

#include "features/events/EventKind.h"
#include "runtime/controls/Group.h"

namespace game {

FTWBottomEventElement::FTWBottomEventElement(const EventDef& event)
    : UIBuilderUIElement("FTWBottomEventElement", "ftw_revamp_bottom_event_element", Scaling::ToParent),
      _icon(event.territory ? "territory_intro_icon" : event.badgeImage), _shareDone(shareDone(event)) {}

double FTWBottomEventElement::shareDone(const EventDef& event) {
    const std::vector<EventGoalDef>& goals = event.getGoals();
    if (goals.empty()) return 0;
    const UserEventProgressVO progress = event.progress();
    if (event.kind().road == EventKind::Trail) return progress.currentProgress / double(goals.size());
    const double total = goals.back().amount;
    if (total <= 0) return 0;
    if (event.kind().collects()) return std::min(progress.getScoreForEvent(event.type) / total, 1.0);
    return event.territory ? progress.count / total : 0;
}

void FTWBottomEventElement::bind(rt::Binder& b) {
    b.need("eventIcon", _eventIcon);
    b.need("eventIconShade", _eventIconShade);
    b.need("barFillImage", _barFillImage);
    b.need("notificationContainer", _notificationContainer);
}

void FTWBottomEventElement::build() {
    UIBuilderUIElement::build();
    _notificationContainer->setVisible(false);
    if (_icon.empty()) return;
    for (rt::Image* icon : {_eventIcon, _eventIconShade})
        icon->setTexture(texture(_icon), rt::Image::Fit::KeepSize);
}

void FTWBottomEventsElement::bind(rt::Binder& b) {
    b.need("eventsLayout", _eventsLayout);
}

void FTWBottomEventsElement::build() {
    UIBuilderUIElement::build();
    _eventsLayout->setArrangement(
        {.kind = rt::Arrangement::Horizontal, .gap = 10, .hAlign = rt::HAlign::Center});
    const float height = _eventsLayout->height();
    for (const EventDef& event : _events) {
        auto& gauge = _eventsLayout->add<FTWBottomEventElement>(event);
        gauge.setScale(height / gauge.height());
        gauge.initRotation();
    }
}

}  // namespace game
