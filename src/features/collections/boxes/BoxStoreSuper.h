#pragma once
#include "features/collections/BoxStoreItemVO.h"
#include "features/rewards/RewardDef.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class TextField;
struct Touch;
}  // namespace rt

namespace game {

struct LootTable;

// The common part of the rows in the list of boxes and of the confirmation.
class BoxStoreSuper : public UIBuilderUIElement {
public:
    static constexpr rt::Message<> BOX_TIMER_EXPIRED{"boxTimerExpired"};  // the list is outdated
    static constexpr rt::Message<BoxStoreItemVO> BOX_PURCHASE_CLICKED{"boxPurchaseClicked"};
    static constexpr float DEACTIVATE_DISTANCE = 20;
    static constexpr std::string_view TEXT = "contemp_stroke_86";  // text field of a button, banner or timer

    virtual void init(const BoxStoreItemVO& box) { _boxData = box; }

protected:
    BoxStoreSuper(rt::Name name, std::string_view layoutName)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent) {}

    void startTimer(rt::TextField&, rt::Milliseconds endTime);
    bool checkTouch(const rt::Touch&);  // true if this touch ends a tap

    // showBanner and showBoxesLeft do nothing if the group has no such part.
    void showBanner(rt::Container& group) const;
    void showBoxesLeft(rt::Container& group) const;
    void showPrice(rt::Container& button, std::string_view textName) const;
    static Rewards likeliestFirst(const LootTable&);
    static std::string contentsOf(const BoxStoreItemVO&);  // says gems if no component is left to win

    BoxStoreItemVO _boxData;
    rt::Scope _countdown{*this};

private:
    bool _canActivate = false;
};

}  // namespace game
