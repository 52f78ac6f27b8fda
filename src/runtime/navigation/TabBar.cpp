#include "runtime/navigation/TabBar.h"

#include "runtime/controls/Theme.h"

namespace rt {

TabBar::TabBar(const std::vector<std::string>& labels) {
    for (const std::string& label : labels) {
        auto& tab = add<Button>(label);
        tab.setName(label);
        tap(&tab, [this, index = int(_tabs.size())] { setSelectedIndex(index); });
        _tabs.push_back(&tab);
    }
}

void TabBar::setSelectedIndex(int index) {
    if (index < 0 || index >= int(_tabs.size())) index = -1;
    if (std::exchange(_selectedIndex, index) == index) return;
    invalidate();
    send(CHANGE);
}

Size TabBar::measure() {
    const float height = Theme::current().controlHeight;
    return {3 * height * float(_tabs.size()), height};
}

void TabBar::arrange(Size box) {
    for (int i = 0; i < int(_tabs.size()); ++i) {
        const float width = box.width / float(_tabs.size());
        stretch(*_tabs[i], {float(i) * width, 0, width, box.height});
        _tabs[i]->setSelected(i == _selectedIndex);
    }
}

}  // namespace rt
