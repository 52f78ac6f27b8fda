#pragma once
#include "data/ClassRegistry.h"
#include "runtime/display/Container.h"
#include "runtime/paint/Texture.h"
#include "runtime/text/TextFormat.h"

namespace rt {

class LayoutSource;
class TextField;

// One element of a document while it is being built. Its class takes the properties that it knows, the
// builder takes those of every display object, and whatever is left over is a mistake in the document.
class LayoutElement {
public:
    using ChildMaker = Function<void(Container&)>;
    LayoutElement(Value properties, LayoutSource& source, ChildMaker addChildren)
        : _properties(std::move(properties)), _source(source), _addChildren(std::move(addChildren)) {}

    bool has(std::string_view key) const { return _properties.has(key); }
    const Value& peek(std::string_view key) const { return _properties[key]; }
    Value take(std::string_view key);
    const Value& leftOver() const { return _properties; }

    // These throw a LoadError if the value has the wrong form.
    std::optional<Point> takePoint(std::string_view key);    // [x, y]
    std::optional<Rect> takeRect(std::string_view key);      // [x, y, width, height]
    Color takeColor(std::string_view key, Color otherwise);  // "#rrggbb" or a number
    int takeChoice(std::string_view key, std::initializer_list<std::string_view> words, int otherwise = 0);
    Size takeSize(Size otherwise);  // "size", or "width" and "height"
    Texture takeTexture(std::string_view key = "texture");
    std::vector<Texture> takeTextures(std::string_view key = "textures");
    HAlign takeHAlign(HAlign otherwise);
    VAlign takeVAlign(VAlign otherwise);
    TextFormat takeTextFormat();
    void takeTextSettings(TextField&);

    // Only for a class that puts its children into an inner container (Scroller), or needs them while it is
    // made (Mask). For all others, the builder adds the children afterwards.
    void addChildrenTo(Container&);
    bool hasChildren() const { return bool(_addChildren); }

private:
    Value takeNumbers(std::string_view key, std::size_t count);

    Value _properties;
    LayoutSource& _source;
    ChildMaker _addChildren;
};

// The classes that "cls" may name: `const LayoutClasses::Entry ENTRY{"Star", [](LayoutElement&) { ... }};`
using LayoutClasses = ClassRegistry<Ref<DisplayObject>(LayoutElement&)>;

}  // namespace rt
