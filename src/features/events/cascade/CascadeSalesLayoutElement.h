#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "runtime/display/Container.h"

#include <deque>

namespace game {

class CascadeSalesRowElement;

// The column of offers. Only the top offer can be bought. After the purchase its row shrinks away, the other
// rows move up, the padlock of the new top row breaks, and a new row appears at the bottom.
class CascadeSalesLayoutElement : public rt::Object {
public:
    // The popup owns this object and both containers.
    CascadeSalesLayoutElement(rt::Container& layoutGroup, rt::Container& inFront,
                              const CascadeSalesInstanceVO&, std::string mainLayout);

    void showNextElement();

private:
    void build() override;
    CascadeSalesRowElement& addRow();  // below the other rows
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
