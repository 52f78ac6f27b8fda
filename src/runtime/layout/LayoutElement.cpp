#include "runtime/layout/LayoutElement.h"

#include "runtime/layout/LayoutBuilder.h"
#include "runtime/text/TextField.h"

#include <charconv>

namespace rt {

namespace {

constexpr float OUTLINE_SHARE = 0.1f;  // an outline's width, as a share of the font's size

[[noreturn]] void refuse(std::string_view key, std::string_view expected) {
    throw LoadError("\"" + std::string(key) + "\" must be " + std::string(expected));
}

// Returns the margins round the middle part of a picture. `ratio` is this part, in shares of the picture's
// size: [x, y, width, height], [left, right], or [top, bottom, "vertical"].
Margins slicesOf(const Value& ratio, Size size) {
    const float first = ratio[0].toFloat(), second = ratio[1].toFloat();
    if (ratio.size() == 4) {
        return {first * size.width, second * size.height, (1 - first - ratio[2].toFloat()) * size.width,
                (1 - second - ratio[3].toFloat()) * size.height};
    }
    if (ratio[2].text() == "vertical") return {0, first * size.height, 0, (1 - second) * size.height};
    return {first * size.width, 0, (1 - second) * size.width, 0};
}

}  // namespace

Value LayoutElement::take(std::string_view key) {
    Value value = _properties[key];
    _properties.remove(key);
    return value;
}

Value LayoutElement::takeNumbers(std::string_view key, std::size_t count) {
    const Value list = take(key);
    const bool fits =
        list.isArray() && list.size() == count && std::ranges::all_of(list.elements(), &Value::isNumber);
    if (!fits) refuse(key, "a list of " + std::to_string(count) + " numbers");
    return list;
}

std::optional<Point> LayoutElement::takePoint(std::string_view key) {
    if (!has(key)) return {};
    const Value list = takeNumbers(key, 2);
    return Point{list[0].toFloat(), list[1].toFloat()};
}

std::optional<Rect> LayoutElement::takeRect(std::string_view key) {
    if (!has(key)) return {};
    const Value list = takeNumbers(key, 4);
    return Rect{list[0].toFloat(), list[1].toFloat(), list[2].toFloat(), list[3].toFloat()};
}

Color LayoutElement::takeColor(std::string_view key, Color otherwise) {
    const Value value = take(key);
    if (!value.isText()) return Color(value.toInt(int(otherwise)));
    const std::string_view text = value.text();
    Color color = 0;
    const char* end = text.data() + text.size();
    if (text.size() != 7 || text[0] != '#' || std::from_chars(text.data() + 1, end, color, 16).ptr != end) {
        refuse(key, "a colour like \"#ffc42e\"");
    }
    return color;
}

int LayoutElement::takeChoice(std::string_view key, std::initializer_list<std::string_view> words,
                              int otherwise) {
    if (!has(key)) return otherwise;
    const Value word = take(key);
    const auto found = std::ranges::find(words, word.text());
    if (found != words.end()) return int(found - words.begin());
    std::string choices = "one of";
    for (const std::string_view choice : words) choices.append(" \"").append(choice).append("\"");
    refuse(key, choices);
}

Size LayoutElement::takeSize(Size otherwise) {
    const Point size = takePoint("size").value_or(Point{otherwise.width, otherwise.height});
    return {take("width").toFloat(size.x), take("height").toFloat(size.y)};
}

Texture LayoutElement::takeTexture(std::string_view key) {
    const Value value = take(key);
    if (value.isNothing()) return {};
    if (!value.isObject()) return _source.texture(value.toString());
    const Texture texture = _source.texture(value["texture"].toString());
    return value.has("scaleRatio") ? texture.withSlices(slicesOf(value["scaleRatio"], texture.size()))
                                   : texture;
}

std::vector<Texture> LayoutElement::takeTextures(std::string_view key) {
    return has(key) ? _source.textures(take(key).toString()) : std::vector<Texture>();
}

HAlign LayoutElement::takeHAlign(HAlign otherwise) {
    return HAlign(takeChoice("hAlign", {"left", "center", "right"}, int(otherwise)));
}

VAlign LayoutElement::takeVAlign(VAlign otherwise) {
    return VAlign(takeChoice("vAlign", {"top", "center", "bottom"}, int(otherwise)));
}

TextFormat LayoutElement::takeTextFormat() {
    TextFormat format;
    format.font = take("fontName").toString();
    format.size = take("fontSize").toFloat(format.size);
    format.color = takeColor("color", format.color);
    format.bold = take("bold").toBool();
    format.hAlign = takeHAlign(format.hAlign);
    format.vAlign = takeVAlign(format.vAlign);
    format.lineHeight = take("lineHeight").toFloat(format.lineHeight);
    if (has("bottomColor")) format.bottomColor = takeColor("bottomColor", WHITE);
    const float outlineWidth = take("outlineWidth").toFloat(format.size * OUTLINE_SHARE);
    if (has("outline")) format.outlines = {{takeColor("outline", 0), outlineWidth}};
    return format;
}

void LayoutElement::takeTextSettings(TextField& field) {
    field.setText(take("text").toString());
    field.setAutoScale(take("autoScale").toBool());
    field.setWordWrap(take("wordWrap").toBool(true));
    field.setAutoSize(
        TextField::AutoSize(takeChoice("autoSize", {"none", "horizontal", "vertical", "both"})));
}

void LayoutElement::addChildrenTo(Container& parent) {
    if (const ChildMaker add = std::exchange(_addChildren, nullptr)) add(parent);
}

}  // namespace rt
