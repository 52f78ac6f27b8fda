#pragma once
#include "features/events/EventDef.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class Group;
}

namespace game {

// An event's icon over a half-circle gauge that shows the player's progress.
class FTWBottomEventElement : public UIBuilderUIElement {
public:
    explicit FTWBottomEventElement(const EventDef&);

    void initRotation() { _barFillImage->setRotation(float(-std::numbers::pi * _shareDone)); }
    static double shareDone(const EventDef&);

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::string _icon;
    double _shareDone;
    rt::Image *_eventIcon = nullptr, *_eventIconShade = nullptr;
    rt::DisplayObject *_barFillImage = nullptr, *_notificationContainer = nullptr;
};

// The strip of event icons below the pregame popup.
class FTWBottomEventsElement : public UIBuilderUIElement {
public:
    explicit FTWBottomEventsElement(std::vector<EventDef> events)
        : UIBuilderUIElement("FTWBottomEventsElement", "ftw_revamp_bottom_events_element", Scaling::ToParent),
          _events(std::move(events)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::vector<EventDef> _events;
    rt::Group* _eventsLayout = nullptr;
};

}  // namespace game
