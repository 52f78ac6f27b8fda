// From a layout document to a display tree
//
// content/layouts/README.md describes the documents. An element may be written in full (cls, params,
// customParams) or short (properties at its top, a style for the rest), so each is first flattened into one
// list of properties, where its own replace those of its style. Then its class makes the object, its children
// are added, and the properties that all display objects share are set. These come last because some depend
// on the object's size, children included. At the end the tree is moved to 0, 0, its texts are set in the
// player's language, and the binder gets its named parts.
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
