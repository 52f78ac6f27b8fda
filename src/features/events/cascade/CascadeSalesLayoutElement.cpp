#include "features/events/cascade/CascadeSalesLayoutElement.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesRowElement.h"

namespace game {

static constexpr double TRANSITION_SECONDS = 0.9, TRANSITION_DELAY = 0.2, OUT_SECONDS = 0.7, IN_SECONDS = 0.3;
static constexpr float OVERLAP = 70;  // rows overlap by this much, as their glow sticks out

CascadeSalesLayoutElement::CascadeSalesLayoutElement(rt::Container& layoutGroup, rt::Container& inFront,
                                                     const CascadeSalesInstanceVO& instance,
                                                     std::string mainLayout)
    : _layoutGroup(layoutGroup), _inFront(inFront), _offers(instance), _mainLayout(std::move(mainLayout)),
      _nextSale(CascadeSalesPersistence::getInstance().getCurrentSale()), _width(layoutGroup.width()) {}

void CascadeSalesLayoutElement::build() {
    Object::build();
    const int rows = std::max(CascadeSalesConfigVO::get()->saleElementsInPopup, 3);
    while (std::ssize(_rows) < rows) addRow();
    _rows.front()->unlock();
}

CascadeSalesRowElement& CascadeSalesLayoutElement::addRow() {
    const CascadeSalesRowObjectVO offer = _offers.getElementAt(_nextSale++ % _offers.getElementsAmount());
    auto& row = _layoutGroup.add<CascadeSalesRowElement>(offer, _mainLayout, _inFront,
                                                         guarded([this] { showNextElement(); }));
    row.scaleToWidth(_width);
    if (!_rows.empty()) row.setY(_rows.back()->y() + row.height() - OVERLAP);
    _rows.push_back(&row);
    return row;
}

void CascadeSalesLayoutElement::showNextElement() {
    outAnimation(*_rows.front());
    _rows.pop_front();
    _rows[0]->unlockPad();
    _rows[1]->stayBehind();
    for (CascadeSalesRowElement* row : _rows)
        tween(*row, TRANSITION_SECONDS).delay(TRANSITION_DELAY).by(rt::Property::Y, OVERLAP - row->height());
    after(TRANSITION_DELAY + TRANSITION_SECONDS, [this] { onTransitionEnd(); });
}

void CascadeSalesLayoutElement::outAnimation(CascadeSalesRowElement& row) {
    row.setTouchable(false);
    row.setPivot({row.width() / row.scale() / 2, 0});
    row.setX(row.x() + row.width() / 2);
    tween(row, OUT_SECONDS).scale(0).ease(rt::ease::QuadIn).then([&row] { row.removeFromParent(); });
}

void CascadeSalesLayoutElement::onTransitionEnd() {
    CascadeSalesRowElement& row = addRow();
    const rt::Size size{row.width(), row.height()};
    const float full = row.scale();
    const rt::Point place = row.position();
    row.setPivot({size.width / full / 2, size.height / full});
    row.setPosition(place + rt::Point{size.width / 2, size.height});
    tween(row, IN_SECONDS)
        .from(rt::Property::ScaleX, 0)
        .from(rt::Property::ScaleY, 0)
        .scale(full)
        .then([&row, place] {  // later moves need the pivot in the row's corner
            row.setPivot({0, 0});
            row.setPosition(place);
        });
    _rows.front()->unlock();
}

}  // namespace game
