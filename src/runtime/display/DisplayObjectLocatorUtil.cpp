#include "runtime/display/DisplayObjectLocatorUtil.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt::DisplayObjectLocatorUtil {

static void collect(const Container& container, std::string_view name, std::vector<DisplayObject*>& found) {
    for (const auto& child : container.children()) {
        if (child->name() == name) found.push_back(child.get());
        if (const auto* inner = dynamic_cast<const Container*>(child.get())) collect(*inner, name, found);
    }
}

DisplayObject* findChildByName(const Container* container, std::string_view name) {
    return (container ? *container : runtime().stage()).find(name);
}

std::vector<DisplayObject*> findChildrenByName(const Container* container, std::string_view name) {
    std::vector<DisplayObject*> found;
    collect(container ? *container : runtime().stage(), name, found);
    return found;
}

}  // namespace rt::DisplayObjectLocatorUtil
