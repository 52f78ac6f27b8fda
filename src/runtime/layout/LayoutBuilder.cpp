#include "runtime/layout/LayoutBuilder.h"

#include "runtime/controls/Control.h"
#include "runtime/layout/LayoutElement.h"

namespace rt {

namespace {

constexpr int MAX_DEPTH = 32;  // of nested elements and styles; a style may contain itself by mistake

// ---- flattening ----

// Returns the element with all properties side by side, also those that it has inside "params" and
// "customParams". The values of "constructorParams" have no names. They are a texture, or width, height,
// text, font, font size and colour in this order. Those of a Quad are width, height and colour.
Value lifted(const Value& element) {
    static constexpr std::string_view ARGUMENTS[] = {"width",    "height",   "text",
                                                     "fontName", "fontSize", "color"};
    Value flat = Value::object();
    std::size_t index = 0;
    for (const Value& argument : element["constructorParams"].elements()) {
        const bool isQuadColor = index == 2 && element["cls"].text() == "Quad";
        if (argument.has("cls"))
            flat.set("texture", argument);
        else if (index < std::size(ARGUMENTS))
            flat.set(isQuadColor ? "color" : ARGUMENTS[index++], argument["value"]);
    }
    for (const auto& [key, value] : element.members()) {
        if (key == "params" || key == "customParams") {
            for (const auto& [innerKey, innerValue] : value.members()) flat.set(innerKey, innerValue);
        } else if (key != "constructorParams") {
            flat.set(key, value);
        }
    }
    return flat;
}

// Replaces each "$key" in the pattern by the element's value for that key, and adds the key to `used`.
Value filledIn(const Value& pattern, const Value& element, std::vector<std::string>& used) {
    if (pattern.text().starts_with('$')) {
        used.emplace_back(pattern.text().substr(1));
        return element[used.back()];
    }
    if (!pattern.isArray() && !pattern.isObject()) return pattern;
    Value filled = pattern.isArray() ? Value::array() : Value::object();
    for (const Value& item : pattern.elements()) filled.add(filledIn(item, element, used));
    for (const auto& [key, item] : pattern.members()) filled.set(key, filledIn(item, element, used));
    return filled;
}

Value styled(const Value& element, const Value& style) {
    Value merged = style;
    for (const auto& [key, value] : element.members()) {
        if (key != "style" && key != "children") merged.set(key, value);
    }
    std::vector<std::string> used;
    Value children = filledIn(style["children"], merged, used);
    for (const Value& child : element["children"].elements()) children.add(child);
    merged.set("children", children);
    for (const std::string& key : used) merged.remove(key);
    return merged;
}

// ---- the properties of every display object ----

void takeShape(LayoutElement& element, DisplayObject& object) {
    if (const auto size = element.takePoint("size")) object.setSize(size->x, size->y);
    if (element.has("width")) object.setWidth(element.take("width").toFloat());
    if (element.has("height")) object.setHeight(element.take("height").toFloat());
    if (element.has("scale")) object.setScale(element.take("scale").toFloat());
    object.setScaleX(element.take("scaleX").toFloat(object.scaleX()));
    object.setScaleY(element.take("scaleY").toFloat(object.scaleY()));
    object.setRotation(radians(element.take("angle").toFloat()) + element.take("rotation").toFloat());
}

void takePlace(LayoutElement& element, DisplayObject& object) {
    if (const auto centre = element.takePoint("at")) {
        const bool hasBox = !dynamic_cast<Container*>(&object) || dynamic_cast<Control*>(&object);
        if (hasBox) object.alignPivot();
        object.setPosition(*centre);
    }
    if (const auto shares = element.takePoint("pivot")) object.alignPivot(shares->x, shares->y);
    object.setPivotX(element.take("pivotX").toFloat(object.pivotX()));
    object.setPivotY(element.take("pivotY").toFloat(object.pivotY()));
    object.setX(element.take("x").toFloat(object.x()));
    object.setY(element.take("y").toFloat(object.y()));
}

void takeLook(LayoutElement& element, DisplayObject& object) {
    object.setName(element.take("name").toString());
    object.setAlpha(element.take("alpha").toFloat(1));
    object.setTint(element.takeColor("tint", WHITE));
    object.setVisible(element.take("visible").toBool(true));
    object.setTouchable(element.take("touchable").toBool(object.touchable()));
    object.setBlendMode(
        BlendMode(element.takeChoice("blendMode", {"auto", "normal", "add", "screen", "erase"})));
}

// ---- the tree ----

class TreeBuilder {
public:
    explicit TreeBuilder(LayoutSource& source) : _source(source) {}

    Ref<LayoutRoot> build(const Value& document, const Binder& binder) {
        if (!document["layout"].isObject()) throw LoadError("it has no \"layout\"");
        const Value top = flattened(document["layout"]);
        if (isOnlyAList(top))
            addChildren(*_root, top["children"], 0);
        else
            addElement(*_root, top, 0);
        fitToDesign(document);
        for (const auto& [object, key] : _localized) _source.localize(*object, key);
        binder.fill(*_root);
        return _root;
    }

private:
    Value flattened(const Value& written) const {
        Value element = lifted(written);
        for (int depth = 0; element.has("style"); ++depth) {
            const std::string name = element["style"].toString();
            const Value style = _source.style(name);
            if (!style.isObject()) throw LoadError("there is no style \"" + name + "\"");
            if (depth == MAX_DEPTH) throw LoadError("the style \"" + name + "\" rests on itself");
            element = styled(element, lifted(style));
        }
        return element;
    }

    void addElement(Container& parent, const Value& written, int depth) {
        if (depth == MAX_DEPTH) throw LoadError("it is nested too deep");
        Value properties = flattened(written);
        if (properties["forEditor"].toBool()) return;
        if (properties.has("source")) throw LoadError("Unsupported method!");
        const Value children = properties["children"];
        for (const std::string_view key : {"children", "forEditor", "tag"}) properties.remove(key);

        LayoutElement::ChildMaker childMaker;
        if (!children.empty())
            childMaker = [&](Container& holder) { addChildren(holder, children, depth + 1); };
        LayoutElement element(std::move(properties), _source, std::move(childMaker));
        parent.addChild(makeObject(element));
    }

    void addChildren(Container& parent, const Value& children, int depth) {
        int index = 0;
        for (const Value& child : children.elements()) {
            ++index;
            try {
                addElement(parent, child, depth);
            } catch (const LoadError& error) {
                throw LoadError(lifted(child)["name"].toString("child " + std::to_string(index)) + ": " +
                                error.what());
            }
        }
    }

    Ref<DisplayObject> makeObject(LayoutElement& element) {
        const std::string written =
            element.take("cls").toString(element.has("texture") ? "Image" : "Container");
        const std::string custom = element.take("customComponentClass").toString();
        const Value localizeKey = element.take("localizeKey");
        const Ref<DisplayObject> object =
            LayoutClasses::create(LayoutClasses::contains(custom) ? custom : written, element);

        if (const auto container = object.as<Container>()) element.addChildrenTo(*container);
        if (element.hasChildren()) throw LoadError("a " + written + " cannot have children");
        takeShape(element, *object);
        takePlace(element, *object);
        takeLook(element, *object);
        _root->addTweens(*object, element.take("tweenData"));
        if (localizeKey.isText()) _localized.emplace_back(object, localizeKey.toString());
        if (!element.leftOver().empty()) {
            throw LoadError("a " + written + " has no property \"" + element.leftOver().members()[0].key +
                            "\"");
        }
        return object;
    }

    // Whether the top element is a plain container, which adds nothing but its children. If so, they are
    // added to the root directly.
    static bool isOnlyAList(const Value& element) {
        return std::ranges::all_of(element.members(), [](const Value::Member& member) {
            return member.key == "children" || (member.key == "cls" && member.value.text() == "Container") ||
                   (member.key == "name" && !member.value.text().starts_with('_'));
        });
    }

    void fitToDesign(const Value& document) {
        const float width = document["designWidth"].toFloat(LayoutRoot::DESIGN_STAGE.width);
        if (!(width > 0)) throw LoadError("\"designWidth\" must be above 0");
        _root->setDesignWidth(width);
        if (const auto frame = LayoutElement(document, _source, nullptr).takeRect("frame"))
            _root->setFrame(*frame);
        else
            _root->trimLeadingSpace();
    }

    LayoutSource& _source;
    Ref<LayoutRoot> _root = make<LayoutRoot>();
    std::vector<std::pair<Ref<DisplayObject>, std::string>> _localized;
};

}  // namespace

Ref<LayoutRoot> buildLayout(const Value& document, LayoutSource& source, const Binder& binder) {
    return TreeBuilder(source).build(document, binder);
}

}  // namespace rt
