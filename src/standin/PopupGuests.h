// What other features will put into the popups round a level. So far each of them shows nothing.
#pragma once
#include "standin/EventManager.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class MainMapTopElement : public rt::Container {
public:
    explicit MainMapTopElement(float /*width*/) {}
    void setScreenVisual(std::string_view /*hubScreen*/) {}
};

class CiclingEventsElement : public rt::Container {
public:
    CiclingEventsElement(const std::vector<EventDef>&, bool /*hard*/) {}
    bool isActive() const { return false; }
    void init() {}
};

class FTWBottomOfferElement : public UIBuilderUIElement {
public:
    FTWBottomOfferElement(const rt::Value& /*offer*/, bool /*hard*/)
        : UIBuilderUIElement("FTWBottomOfferElement", "empty_strip", Scaling::ToParent) {}
};

class FTWBottomEventsElement : public UIBuilderUIElement {
public:
    explicit FTWBottomEventsElement(const std::vector<EventDef>&)
        : UIBuilderUIElement("FTWBottomEventsElement", "empty_strip", Scaling::ToParent) {}
};

}  // namespace game
