#pragma once
#include "runtime/controls/Control.h"
#include "ui/lists/MultiColumnGridLayoutData.h"

#include <map>

namespace game {

// A table of its visible children, filled row by row. A column is as wide as its first item if that is a
// button, else it has the default width. The table sends CHANGE when its column count or a gap changes. To
// scroll it, put it into a scroll container.
class DataGridLayout : public rt::Control {
public:
    int defaultColumnWidth = 175;

    int columnCount() const { return _columnCount; }
    float columnGap() const { return _columnGap; }
    float rowGap() const { return _rowGap; }
    void setColumnCount(int count) { change(_columnCount, std::max(count, 1)); }
    void setColumnGap(float gap) { change(_columnGap, gap); }
    void setRowGap(float gap) { change(_rowGap, gap); }

    MultiColumnGridLayoutData& layoutDataOf(rt::DisplayObject& item);  // only its end-of-row setting is used

private:
    rt::Size measure() override { return layout(); }
    void arrange(rt::Size) override { layout(); }
    void childrenChanged() override;
    rt::Size layout();
    std::vector<float> columnWidths(std::span<rt::DisplayObject* const> items) const;
    bool endsRow(const rt::DisplayObject&) const;

    template <class T> void change(T& field, T value) {
        if (std::exchange(field, value) == value) return;
        invalidate();
        send(rt::CHANGE);
    }

    int _columnCount = 12;
    float _columnGap = 0, _rowGap = 0;
    std::map<const rt::DisplayObject*, rt::Ref<MultiColumnGridLayoutData>> _layoutData;
};

}  // namespace game
