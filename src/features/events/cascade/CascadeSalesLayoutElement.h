#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "runtime/display/Container.h"

#include <deque>

namespace game {

class CascadeSalesRowElement;

// The column of offers, from the one that can be bought downwards. When that is bought it shrinks away, the
// others move up, the next one's padlock breaks, and a new one grows in at the bottom.
class CascadeSalesLayoutElement : public rt::Object {
public:
    // The column and what lies in front of it belong to the popup, which owns this object.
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
