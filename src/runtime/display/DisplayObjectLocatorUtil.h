// Finds objects by their names, such as the button that a tutorial points at. The search goes depth first. If
// no container is given, it covers the whole stage.
#pragma once
#include <string_view>
#include <vector>

namespace rt {

class Container;
class DisplayObject;

namespace DisplayObjectLocatorUtil {
DisplayObject* findChildByName(const Container*, std::string_view name);
std::vector<DisplayObject*> findChildrenByName(const Container*, std::string_view name);
}  // namespace DisplayObjectLocatorUtil

}  // namespace rt
