// From a layout document to a display tree
//
// content/layouts/README.md describes the documents. An element's properties may stand in the element itself,
// in its "params" and "customParams", or in its style. The builder first gathers them in one list, where the
// element's own replace those of the style. Then the element's class makes the object, its children are
// added, and the properties that all display objects share are set. These come last because some depend on
// the object's size, children included. When the tree is complete, its top left corner is moved to 0, 0, its
// texts are set in the player's language, and the binder gets its named parts.
#pragma once
#include "runtime/layout/Binder.h"
#include "runtime/layout/LayoutRoot.h"
#include "runtime/paint/Texture.h"

namespace rt {

// What layouts need from the game.
class LayoutSource {
public:
    virtual Texture texture(std::string_view name) = 0;
    virtual std::vector<Texture> textures(std::string_view prefix) = 0;
    virtual Value style(std::string_view name) = 0;  // absent if there is none
    virtual void localize(DisplayObject&, std::string_view key) = 0;

protected:
    ~LayoutSource() = default;
};

// Throws a LoadError with the path to the element at fault.
Ref<LayoutRoot> buildLayout(const Value& document, LayoutSource&, const Binder& = {});

}  // namespace rt
