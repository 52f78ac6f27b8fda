#pragma once

#include "runtime/controls/ScrollContainer.h"

namespace rt {

// A column of any number of equally high rows. Only the rows in view exist: one that scrolls out is filled
// with another item and comes in at the other end. The items stay with the list's owner.
//
//     auto& list = add<VirtualList>(72, [] { return make<Button>(); }, [this](Control& row, int index) {
//         static_cast<Button&>(row).setLabel(_names[index]);
//     });
//     list.setCount(int(_names.size()));
class VirtualList : public ScrollContainer {
public:
    static constexpr Message<int> ROW_TAPPED{"rowTapped"};  // the item's index
    using MakeRow = Function<Ref<Control>()>;
    using FillRow = Function<void(Control& row, int index)>;

    VirtualList(float rowHeight, MakeRow makeRow, FillRow fillRow)
        : _rowHeight(rowHeight), _makeRow(std::move(makeRow)), _fillRow(std::move(fillRow)) {}

    int count() const { return _count; }
    void setCount(int);  // keeps the scroll position if it can
    void refresh();      // call it when items have changed: fills every row again
    float rowHeight() const { return _rowHeight; }

    Control* rowOf(int index);  // null while the item is out of view
    void scrollIntoView(int index);
    void scrollToMiddle(int index);

protected:
    void build() override;
    Size measure() override { return {}; }  // the list must be given a size
    void arrange(Size) override;

private:
    struct Row {
        Control* control;
        int index = -1;
    };

    void addRow();
    void placeRows();

    float _rowHeight;
    MakeRow _makeRow;
    FillRow _fillRow;
    int _count = 0;
    DisplayObject* _extent = nullptr;  // as high as all rows would be
    std::vector<Row> _rows;            // item n is shown by row n % _rows.size()
};

}  // namespace rt
