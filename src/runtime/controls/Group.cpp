#include "runtime/controls/Group.h"

namespace rt {

void Group::setArrangement(Arrangement arrangement) {
    _arrangement = arrangement;
    invalidate();
}

Size Group::contentSize(std::optional<float> width) const {
    return _arrangement.measure(items(), width);
}

void Group::arrange(Size box) {
    _arrangement.place(items(), box);
}

std::vector<DisplayObject*> Group::items() const {
    std::vector<DisplayObject*> visible;
    for (const Ref<DisplayObject>& child : children()) {
        if (child->visible()) visible.push_back(child.get());
    }
    return visible;
}

}  // namespace rt
