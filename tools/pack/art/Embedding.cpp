#include "art/Embedding.h"

#include <array>
#include <sstream>

namespace pack {
namespace {

constexpr int DEEPEST_EMBEDDING = 8;

std::string_view linkOf(pugi::xml_node image) {
    return image.attribute("href").as_string(image.attribute("xlink:href").value());
}

std::vector<double> numbersIn(std::string text) {
    std::ranges::replace(text, ',', ' ');
    std::istringstream words(text);
    return {std::istream_iterator<double>(words), {}};
}

// Two margins cut a drawing's width into three parts, and two others cut its height. This is one such part:
// its start and length in the drawing, then its start and length where it is shown.
struct Cut {
    double from, length, to, stretched;
};
std::array<Cut, 3> cuts(double from, double length, double to, double stretched, double first, double last) {
    return {{{from, first, to, first},
             {from + first, length - first - last, to + first, stretched - first - last},
             {from + length - last, last, to + stretched - last, last}}};
}

void setWindow(pugi::xml_node svg, const Cut& across, const Cut& down) {
    const auto four = [](double a, double b, double c, double d) {
        return (std::ostringstream() << a << ' ' << b << ' ' << c << ' ' << d).str();
    };
    svg.append_attribute("x") = across.to;
    svg.append_attribute("y") = down.to;
    svg.append_attribute("width") = across.stretched;
    svg.append_attribute("height") = down.stretched;
    svg.append_attribute("viewBox") = four(across.from, down.from, across.length, down.length).c_str();
    svg.append_attribute("preserveAspectRatio") = "none";
}

// Shows the drawing in up to nine parts, each stretched on its own.
void slice(pugi::xml_node group, const pugi::xml_node& drawing, const Source& source, const Source& shown) {
    const std::vector<double> margins = numbersIn(drawing.attribute("data-slice").value()),
                              box = numbersIn(drawing.attribute("viewBox").value());
    const double x = group.attribute("x").as_double(), y = group.attribute("y").as_double(),
                 width = group.attribute("width").as_double(), height = group.attribute("height").as_double();
    if (margins.size() != 4 || box.size() != 4) shown.fail(1, "data-slice and viewBox need four numbers");
    if (width < margins[0] + margins[2] || height < margins[1] + margins[3])
        source.fail(source.lineOf(shown.path.filename().string()), "is smaller than its margins");

    const std::string id = "slice-" + shown.name();
    pugi::xml_node whole = group.append_child("defs").append_child("g");
    whole.append_attribute("id") = id.c_str();
    for (const pugi::xml_node child : drawing) whole.append_copy(child);
    for (const Cut& down : cuts(box[1], box[3], y, height, margins[1], margins[3])) {
        for (const Cut& across : cuts(box[0], box[2], x, width, margins[0], margins[2])) {
            if (down.length <= 0 || across.length <= 0) continue;
            pugi::xml_node window = group.append_child("svg");
            setWindow(window, across, down);
            window.append_child("use").append_attribute("href") = ("#" + id).c_str();
        }
    }
}

}  // namespace

Embedding::Embedding(std::vector<Source> drawings) : _drawings(std::move(drawings)) {
    for (const Source& drawing : _drawings) _byName.emplace(drawing.name(), &drawing);
}

std::string Embedding::writtenOut(const Source& drawing) const {
    if (drawing.text.find("<image") == std::string::npos) return drawing.text;
    std::ostringstream text;
    withEmbedded(drawing, 0).save(text, "", pugi::format_raw);
    return text.str();
}

pugi::xml_document Embedding::withEmbedded(const Source& source, int depth) const {
    pugi::xml_document document = source.xml();
    for (const pugi::xpath_node& image : document.select_nodes("//image"))
        if (linkOf(image.node()).ends_with(".svg")) embed(source, image.node(), depth);
    return document;
}

void Embedding::embed(const Source& source, pugi::xml_node image, int depth) const {
    const std::string link(linkOf(image));
    const auto found = _byName.find(fs::path(link).stem());
    if (found == _byName.end()) source.fail(source.lineOf(link), link + " is no drawing of content/art");
    if (depth == DEEPEST_EMBEDDING) source.fail(source.lineOf(link), link + " shows this drawing in turn");

    image.set_name("g");
    image.remove_attribute("href");
    image.remove_attribute("xlink:href");
    const Source& shown = *found->second;
    const pugi::xml_document document = withEmbedded(shown, depth + 1);
    const pugi::xml_node drawing = document.document_element();
    constexpr const char* PLACE[] = {"x", "y", "width", "height", "preserveAspectRatio"};
    if (drawing.attribute("data-slice") &&
        std::string_view(image.attribute("preserveAspectRatio").value()) == "none") {
        slice(image, drawing, source, shown);
        for (const char* place : PLACE) image.remove_attribute(place);
        return;
    }
    pugi::xml_node inner = image.append_copy(drawing);
    inner.remove_attribute("data-slice");
    for (const char* place : PLACE) {
        inner.remove_attribute(place);
        inner.append_copy(image.attribute(place));
        image.remove_attribute(place);
    }
}

}  // namespace pack
