// STAND-IN
// The strips below the popups round a level are empty.
#pragma once
#include "features/events/EventManager.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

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
