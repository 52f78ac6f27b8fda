#include "runtime/controls/List.h"

#include "runtime/controls/Button.h"

namespace rt {

void List::setItemRenderer(ItemRenderer renderer) {
    _renderer = std::move(renderer);
    render();
}

void List::setItems(Value items) {
    _items = std::move(items);
    render();
}

void List::render() {
    _rows.end();
    _selectedIndex = -1;
    content().removeChildren();
    for (const Value& item : _items.elements()) {
        const int index = content().numChildren();
        Ref<DisplayObject> row =
            _renderer ? _renderer(item) : make<Button>((item.isObject() ? item["label"] : item).toString());
        _rows.on(content().addChild(row), TAPPED, [this, index] { setSelectedIndex(index); });
    }
}

void List::setSelectedIndex(int index) {
    if (index < 0 || index >= content().numChildren()) index = -1;
    if (std::exchange(_selectedIndex, index) == index) return;
    for (int i = 0; i < content().numChildren(); ++i) {
        if (auto* button = dynamic_cast<Button*>(&content().childAt(i))) button->setSelected(i == index);
    }
    send(CHANGE);
}

void List::scrollToIndex(int index, double seconds) {
    if (index < 0 || index >= content().numChildren()) return;
    validate();
    scrollTo(content().childAt(index).bounds().center() - Rect::of(box()).center(), seconds);
}

void List::arrange(Size box) {
    const Arrangement& rules = content().arrangement();
    if (rules.kind == Arrangement::Vertical) {
        for (const Ref<DisplayObject>& row : content().children()) {
            if (row.as<Control>()) row->setWidth(box.width - rules.padding.left - rules.padding.right);
        }
    }
    ScrollContainer::arrange(box);
}

}  // namespace rt
