#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "ui/UIBuilderUIElement.h"

namespace rt {
class Group;
}

namespace game {

class Lightning;
struct LockFrameReel;

// One offer in the column. It is locked until the column unlocks it.
class CascadeSalesRowElement : public UIBuilderUIElement {
public:
    // What is added to `inFront` covers all rows.
    CascadeSalesRowElement(CascadeSalesRowObjectVO offer, std::string_view mainLayout, rt::Container& inFront,
                           rt::Action bought);

    static constexpr rt::Name OPEN_ROW = "openRow";  // the name of the row that can be bought

    void unlock();
    void unlockPad();   // the padlock breaks, and falls past the rows below
    void stayBehind();  // when the column moves up, this row follows a little later

private:
    struct Side {
        rt::Container* place = nullptr;
        Lightning* bolt = nullptr;
        rt::Image* glow = nullptr;
    };

    void bind(rt::Binder&) override;
    void build() override;
    void showRewards();
    void showPrice();
    void onBuy();
    void showTooltip();
    void crossFadeTexts();
    void strike(const Side&, int direction);

    const CascadeSalesRowObjectVO _offer;
    const std::string _mainLayout;
    rt::Container& _inFront;
    rt::Action _bought;
    rt::Weak<rt::DisplayObject> _tooltip;

    rt::Group* _layoutGroupMain = nullptr;
    rt::Container *_infoContainer = nullptr, *_highlight = nullptr, *_lock = nullptr;
    rt::DisplayObject *_gift = nullptr, *_buttonGreen = nullptr;
    ContainerButton *_saleButton = nullptr, *_infoButton = nullptr;
    rt::TextField *_textButtonUnlocked = nullptr,
                  *_textButtonLocked = nullptr;  // shown in an open row, despite its name
    rt::Image* _bundleImage = nullptr;
    Side _left, _right;
    LockFrameReel* _padlock = nullptr;
};

}  // namespace game
