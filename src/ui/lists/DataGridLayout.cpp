#include "ui/lists/DataGridLayout.h"

#include "runtime/controls/Button.h"

#include <numeric>

namespace game {

MultiColumnGridLayoutData& DataGridLayout::layoutDataOf(rt::DisplayObject& item) {
    rt::require(item.parent() == this, "layout data for a stranger to the grid");
    rt::Ref<MultiColumnGridLayoutData>& data = _layoutData[&item];
    if (!data) {
        data = rt::make<MultiColumnGridLayoutData>();
        on(*data, MultiColumnGridLayoutData::LAYOUT_DATA_CHANGE, [this] { invalidate(); });
    }
    return *data;
}

void DataGridLayout::childrenChanged() {
    std::erase_if(_layoutData, [this](const auto& entry) {
        return std::ranges::none_of(children(),
                                    [&](const auto& child) { return child.get() == entry.first; });
    });
    invalidate();
}

bool DataGridLayout::endsRow(const rt::DisplayObject& item) const {
    const auto found = _layoutData.find(&item);
    return found != _layoutData.end() && found->second->forceEndOfRow();
}

std::vector<float> DataGridLayout::columnWidths(std::span<rt::DisplayObject* const> items) const {
    std::vector<float> widths(std::size_t(_columnCount), 0.f);
    for (std::size_t column = 0; column < widths.size(); ++column) {
        const auto* button = column < items.size() ? dynamic_cast<rt::Button*>(items[column]) : nullptr;
        widths[column] = button ? button->width() : float(defaultColumnWidth);
    }
    return widths;
}

rt::Size DataGridLayout::layout() {
    std::vector<rt::DisplayObject*> items;
    for (const auto& child : children())
        if (child->visible()) items.push_back(child.get());
    const std::vector<float> widths = columnWidths(items);

    std::size_t column = 0;
    rt::Point place;
    float bottom = 0;
    for (rt::DisplayObject* item : items) {
        item->setPosition(place);
        item->setWidth(widths[column]);
        bottom = std::max(bottom, place.y + item->height());
        place.x = std::trunc(place.x + widths[column] + _columnGap);
        if (++column < widths.size() && !endsRow(*item)) continue;
        column = 0;
        place = {0, bottom + _rowGap};
    }
    return {std::accumulate(widths.begin(), widths.end(), _columnGap * float(_columnCount - 1)), bottom};
}

}  // namespace game
