#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "runtime/display/Container.h"

#include <deque>

namespace game {

class CascadeSalesRowElement;

// The column of offers. The first one can be bought. After its purchase it shrinks away, the others move up,
// the next one's padlock breaks, and a new one appears at the bottom.
class CascadeSalesLayoutElement : public rt::Object {
public:
    // The popup owns this object, the column and everything in front of it.
    CascadeSalesLayoutElement(rt::Container& layoutGroup, rt::Container& inFront,
                              const CascadeSalesInstanceVO&, std::string mainLayout);

    void showNextElement();

private:
    void build() override;
    CascadeSalesRowElement& addRow();  // below the others
    void outAnimation(CascadeSalesRowElement&);
    void onTransitionEnd();

    rt::Container &_layoutGroup, &_inFront;
    CascadeSalesRowObjectFactory _offers;
    std::string _mainLayout;
    int _nextSale;
    float _width;
    std::deque<CascadeSalesRowElement*> _rows;
};

}  // namespace game
