#include "rigs/Figure.h"

#include "core/Parallel.h"

#include <sstream>

namespace pack {
namespace {

constexpr float MARGIN = 24;                       // around the viewBox, since a part may reach beyond it
constexpr ArtSettings SETTINGS{.sharpness = 1.5};  // parts are always shown turned a little, which blurs
constexpr std::string_view FAMILIES[] = {"eyes", "mouth", "brows", "hand_left", "hand_right"};

std::istringstream numbersIn(pugi::xml_attribute attribute) {
    std::string text = attribute.value();
    std::ranges::replace(text, ',', ' ');
    return std::istringstream(text);
}

// A part in any colour is the part in black, plus that colour times the difference between the part in white
// and in black. This leaves only that difference in `white`.
void subtract(Sprite& white, const Sprite& black) {
    for (std::size_t i = 0; i < white.picture.pixels.size(); ++i) {
        const int added = int(white.picture.pixels[i] & 0xff) - int(black.picture.pixels[i] & 0xff);
        white.picture.pixels[i] = std::uint32_t(std::max(added, 0)) * 0x01010101u;
    }
    white.kept = white.picture.visibleRect();
}

}  // namespace

std::string textureName(const std::string& sheet, const Figure::Part& part) {
    return sheet + "/" + part.name;
}

std::string tintTextureName(const std::string& sheet, const Figure::Part& part) {
    return textureName(sheet, part) + "/tint";
}

Figure::Figure(Source source) : _source(std::move(source)) {
    const pugi::xml_document document = _source.xml();
    const pugi::xml_node root = document.document_element();
    if (!(numbersIn(root.attribute("viewBox")) >> _left >> _top >> _width >> _height))
        _source.fail(_source.lineOf("<svg"), "the drawing needs four numbers as its viewBox");
    _ground = root.attribute("data-ground").as_float(_top + _height);
    _left -= MARGIN;
    _top -= MARGIN;
    _width += 2 * MARGIN;
    _height += 2 * MARGIN;

    for (const pugi::xml_node group : root.children("g")) _parts.push_back(readPart(group));
    if (_parts.empty()) _source.fail(1, "a figure needs a group for each of its parts");
    for (const Part& part : _parts)
        if (!part.parent.empty() && std::ranges::count(_parts, part.parent, &Part::name) != 1)
            _source.failAtKey(_source.name() + "-" + part.parent, "must be the id of one group");
}

Figure::Part Figure::readPart(pugi::xml_node group) const {
    Part part{.name = partName(group, "id"),
              .parent = group.attribute("data-parent") ? partName(group, "data-parent") : "",
              .family = group.attribute("data-one-of").value(),
              .shown = group.attribute("display").value() != std::string_view("none"),
              .tinted = bool(group.attribute("color"))};
    if (!(numbersIn(group.attribute("data-pivot")) >> part.x >> part.y))
        _source.fail(_source.lineAt(group.offset_debug()), "the group needs its joint as data-pivot=\"x,y\"");
    for (const std::string_view family : FAMILIES)
        if (part.name.starts_with(family)) part.family = family;
    return part;
}

std::string Figure::partName(pugi::xml_node group, const char* attribute) const {
    const std::string prefix = _source.name() + "-";
    const std::string id = group.attribute(attribute).value();
    if (!id.starts_with(prefix))
        _source.fail(_source.lineAt(group.offset_debug()),
                     std::string(attribute) + " must begin with " + prefix);
    return id.substr(prefix.size());
}

// The figure's drawing without the groups of the other parts. The root's attributes and the definitions stay,
// because any part may depend on them.
Source Figure::drawingOf(const Part& part, const char* color) const {
    const pugi::xml_document document = _source.xml();
    pugi::xml_node root = document.document_element();
    for (const pugi::xpath_node& found : root.select_nodes("g"))
        if (partName(found.node(), "id") != part.name) root.remove_child(found.node());
    root.child("g").remove_attribute("display");
    root.child("g").attribute("color") = color;

    std::ostringstream viewBox;
    viewBox << _left << ' ' << _top << ' ' << _width << ' ' << _height;
    root.attribute("viewBox") = viewBox.str().c_str();
    root.remove_attribute("width");
    root.remove_attribute("height");

    std::ostringstream text;
    document.save(text, "", pugi::format_raw);
    return {_source.path, _source.scene, text.str()};
}

std::vector<Sprite> Figure::render(const Job& job, const std::string& sheet) const {
    std::vector<Sprite> sprites(_parts.size());
    inParallel(_parts.size(), [&](std::size_t i) {
        sprites[i] = renderSprite(job, drawingOf(_parts[i], "#000"), textureName(sheet, _parts[i]), SETTINGS);
    });
    for (std::size_t i = 0; i < _parts.size(); ++i) {
        if (!_parts[i].tinted) continue;
        Sprite tint =
            renderSprite(job, drawingOf(_parts[i], "#fff"), tintTextureName(sheet, _parts[i]), SETTINGS);
        subtract(tint, sprites[i]);
        sprites.push_back(std::move(tint));
    }
    return sprites;
}

}  // namespace pack
