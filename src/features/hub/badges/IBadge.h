#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

namespace BadgesTypes {
constexpr std::string_view BADGE_TYPE_HEIST = "Heist";
constexpr std::string_view BADGE_TYPE_TVT = "TVT";
constexpr std::string_view BADGE_TYPE_BNB = "BNB";  // an "LTM" event whose levels cost keys
constexpr std::string_view BADGE_TYPE_WNW = "WNW";  // an "LTM" event whose levels cost hearts
constexpr std::string_view BADGE_TYPE_COLLECTIONS = "COE";
constexpr std::string_view BADGE_TYPE_HR = "HRE";
constexpr std::string_view BADGE_TYPE_WL = "WL";
constexpr std::string_view BADGE_TYPE_PVP = "PVP";
constexpr std::string_view BADGE_TYPE_FOOD_TRUCK_WARS = "ETT";
constexpr std::string_view BADGE_TYPE_DIZZY_OFF = "DRO";
constexpr std::string_view BADGE_TYPE_DAILY_WHEEL = "Wheel";
constexpr std::string_view BADGE_TYPE_QUEST = "Quest";
constexpr std::string_view BADGE_TYPE_SALE = "Sale";
constexpr std::string_view BADGE_TYPE_DIORAMA = "Diorama";
constexpr std::string_view BADGE_TYPE_NARRATIVE_SEASON = "NarrativeSeason";
constexpr std::string_view BADGE_TYPE_RACE_EVENT = "RaceEvent";
constexpr std::string_view BADGE_TYPE_CASCADE_SALES = "CascadeSales";
}  // namespace BadgesTypes

// The tile of a running feature, at the side of the home page. Its column calls `init`; the page then calls
// `setPosition` and `placeBadge`. `onBadgeClicked` and `getTimeLeft` also work without any of these calls.
class IBadge : public UIBuilderUIElement {
public:
    static constexpr rt::Message<> LEFT{"badgeLeft"};

    virtual void init() = 0;
    rt::DisplayObject& layout() { return *this; }  // what the column sizes and places
    virtual void onBadgeClicked() = 0;
    virtual double getTimeLeft() const = 0;  // milliseconds; the heist's are seconds

    using UIBuilderUIElement::setPosition;
    virtual void setPosition(int column) = 0;  // 0 is the left column
    virtual void placeBadge(bool animateIn) = 0;
    virtual std::string_view getId() const = 0;
    virtual bool hasLeft() const = 0;  // it is gone for good

protected:
    using UIBuilderUIElement::UIBuilderUIElement;
};

}  // namespace game
