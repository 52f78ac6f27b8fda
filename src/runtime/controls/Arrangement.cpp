#include "runtime/controls/Arrangement.h"

#include <limits>

namespace rt {

namespace {

constexpr float ROUNDING_SLACK = 0.01f;  // so that four items, each a quarter of the width, share a row

using Items = std::span<DisplayObject* const>;

struct Row {
    Items items;
    Size size;
};

// Every kind of arrangement except Free is a stack of rows. The kinds differ in where a row ends and in how
// much room an item takes.
class Rows {
public:
    Rows(const Arrangement& rules, Items items, std::optional<float> width) : _rules(rules) {
        if (rules.kind == Arrangement::Grid) _cell = largestOf(items);
        const float room =
            width.value_or(std::numeric_limits<float>::infinity()) - rules.padding.left - rules.padding.right;
        for (std::size_t i = 0; i < items.size(); ++i) {
            const Size cell = cellOf(*items[i]);
            if (_rows.empty() || isFull(_rows.back(), cell, room)) {
                _rows.push_back({items.subspan(i, 1), cell});
                continue;
            }
            Row& row = _rows.back();
            row.items = {row.items.data(), row.items.size() + 1};
            row.size = {row.size.width + rules.gap + cell.width, std::max(row.size.height, cell.height)};
        }
    }

    const std::vector<Row>& all() const { return _rows; }
    Size cellOf(const DisplayObject& item) const { return _cell.value_or(item.bounds().size()); }

    Size size() const {
        Size total{0, _rows.empty() ? 0 : -_rules.gap};
        for (const Row& row : _rows) {
            total = {std::max(total.width, row.size.width), total.height + _rules.gap + row.size.height};
        }
        return total;
    }

private:
    static Size largestOf(Items items) {
        Size largest;
        for (const DisplayObject* item : items) {
            largest = {std::max(largest.width, item->width()), std::max(largest.height, item->height())};
        }
        return largest;
    }

    bool isFull(const Row& row, Size next, float room) const {
        if (_rules.kind == Arrangement::Horizontal) return false;
        if (_rules.kind == Arrangement::Vertical) return true;
        if (_rules.kind == Arrangement::Grid && _rules.columns > 0)
            return int(row.items.size()) >= _rules.columns;
        return row.size.width + _rules.gap + next.width > room + ROUNDING_SLACK;
    }

    const Arrangement& _rules;
    std::optional<Size> _cell;
    std::vector<Row> _rows;
};

// Left and Top are 0, the centres a half, Right and Bottom 1.
template <class Align> float shareOf(Align align) {
    return float(align) / 2;
}

}  // namespace

Size Arrangement::measure(Items items, std::optional<float> width) const {
    Size content;
    if (kind == Free) {
        for (const DisplayObject* item : items) {
            const Rect bounds = item->bounds();
            content = {std::max(content.width, bounds.right()), std::max(content.height, bounds.bottom())};
        }
    } else {
        content = Rows(*this, items, width).size();
    }
    return {content.width + padding.left + padding.right, content.height + padding.top + padding.bottom};
}

void Arrangement::place(Items items, Size box) const {
    if (kind == Free) return;
    const Rows rows(*this, items, box.width);
    const Rect inner =
        Rect::between(padding.left, padding.top, box.width - padding.right, box.height - padding.bottom);
    float y = inner.y + (inner.height - rows.size().height) * shareOf(vAlign);
    for (const Row& row : rows.all()) {
        const float rowWidth = kind == Grid ? rows.size().width : row.size.width;
        float x = inner.x + (inner.width - rowWidth) * shareOf(hAlign);
        for (DisplayObject* item : row.items) {
            const Rect bounds = item->bounds();
            const Size cell = rows.cellOf(*item);
            const Point corner{x + (cell.width - bounds.width) / 2,
                               y + (row.size.height - bounds.height) * shareOf(vAlign)};
            item->setPosition(item->position() + corner - bounds.origin());
            x += cell.width + gap;
        }
        y += row.size.height + gap;
    }
}

}  // namespace rt
