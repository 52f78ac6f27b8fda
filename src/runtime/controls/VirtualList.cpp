#include "runtime/controls/VirtualList.h"

#include "runtime/display/Quad.h"
#include "runtime/touch/Touch.h"

namespace rt {

void VirtualList::build() {
    ScrollContainer::build();
    setOptions({.horizontal = false});
    _extent = &content().add<Quad>();
    _extent->setAlpha(0);
    _extent->setTouchable(false);
    on(*this, SCROLL, [this] { placeRows(); });
}

void VirtualList::setCount(int count) {
    _count = std::max(count, 0);
    _extent->setHeight(float(_count) * _rowHeight);
    refresh();
}

void VirtualList::refresh() {
    for (Row& row : _rows) {
        row.index = -1;
        row.control->setY(0);  // else a row beyond the new end would keep the list too long
    }
    invalidate();
}

Control* VirtualList::rowOf(int index) {
    validate();
    const auto found = std::ranges::find(_rows, index, &Row::index);
    return index < 0 || found == _rows.end() ? nullptr : found->control;
}

void VirtualList::scrollIntoView(int index) {
    const float top = float(index) * _rowHeight;
    scrollTo({0, std::min(top, std::max(scrollPosition().y, top + _rowHeight - box().height))});
}

void VirtualList::scrollToMiddle(int index) {
    scrollTo({0, (float(index) + 0.5f) * _rowHeight - box().height / 2});
}

void VirtualList::arrange(Size box) {
    const int needed = std::min(_count, int(std::ceil(box.height / _rowHeight)) + 1);
    while (std::ssize(_rows) < needed) addRow();
    for (const Row& row : _rows) row.control->setSize(box.width, _rowHeight);
    ScrollContainer::arrange(box);
    placeRows();
}

void VirtualList::addRow() {
    Control& control = content().addChild(_makeRow());
    on(control, TAPPED, [this, slot = _rows.size()] {
        if (const int index = _rows[slot].index; index >= 0) send(ROW_TAPPED, index);
    });
    _rows.push_back({&control});
}

void VirtualList::placeRows() {
    const int rows = int(_rows.size());
    const int first = std::clamp(int(scrollPosition().y / _rowHeight), 0, std::max(0, _count - rows));
    for (int index = first; index < first + rows; ++index) {
        Row& row = _rows[std::size_t(index % rows)];
        const int item = index < _count ? index : -1;
        row.control->setVisible(item >= 0);
        if (std::exchange(row.index, item) == item || item < 0) continue;
        row.control->setY(float(item) * _rowHeight);
        _fillRow(*row.control, item);
    }
}

}  // namespace rt
