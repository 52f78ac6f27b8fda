#include "ui/screens/BaseUiElement.h"

#include "ui/screens/LayoutUtils.h"
#include "ui/screens/Layouts.h"

namespace game {

void BaseUiElement::useLayout(std::string_view layoutName) {
    _layoutName = layoutName;
    _layout = Layouts::portrait(layoutName);
}

void BaseUiElement::invalidate() {
    _listeners.end();
    LayoutUtils::disposeLayout(*this, _layout);
}

void BaseUiElement::sortDisplayListFromLayout() {
    const auto placeOf = [this](const rt::DisplayObject& child) {
        const SubObject* node = _layout.getChildByName(child.name(), Layout::Search::DirectChildren);
        return node ? node - _layout.children.data() : -1;
    };
    sortChildren(
        [&](const rt::DisplayObject& a, const rt::DisplayObject& b) { return placeOf(a) < placeOf(b); });
}

std::string BaseUiElement::toString() const {
    return "name: " + name() + "\nscaleX: " + rt::numberToText(scaleX()) +
           "\nscaleY: " + rt::numberToText(scaleY());
}

}  // namespace game
