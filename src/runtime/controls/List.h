#pragma once
#include "runtime/controls/ScrollContainer.h"

namespace rt {

// A scrolling column (or any arrangement) with one renderer for each item. Tapping one selects it and sends
// CHANGE.
class List : public ScrollContainer {
public:
    // Makes what shows an item. The default is a button with the item's text, or with its "label".
    using ItemRenderer = Function<Ref<DisplayObject>(const Value& item)>;

    explicit List(Arrangement arrangement = {.kind = Arrangement::Vertical}) : ScrollContainer(arrangement) {}

    void setItemRenderer(ItemRenderer);
    void setItems(Value array);
    const Value& items() const { return _items; }

    int selectedIndex() const { return _selectedIndex; }  // -1: none
    const Value& selectedItem() const { return _items[_selectedIndex]; }
    void setSelectedIndex(int);
    void scrollToIndex(int index, double seconds = 0);

protected:
    void arrange(Size) override;

private:
    void render();

    ItemRenderer _renderer;
    Value _items;
    int _selectedIndex = -1;
    Scope _rows{*this};
};

}  // namespace rt
