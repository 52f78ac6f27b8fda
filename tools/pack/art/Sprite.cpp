#include "art/Sprite.h"

#include "art/Pages.h"
#include "art/Svg.h"

#include <cmath>
#include <sstream>

namespace pack {
namespace {

std::array<double, 4> fourNumbers(const Source& drawing, pugi::xml_node root, const std::string& attribute) {
    std::string text = root.attribute(attribute.c_str()).value();
    std::ranges::replace(text, ',', ' ');
    std::istringstream words(text);
    std::array<double, 4> numbers{};
    for (double& number : numbers) words >> number;
    if (!words) drawing.fail(drawing.lineOf("<svg"), "the drawing needs four numbers as its " + attribute);
    return numbers;
}

std::array<double, 4> sliceOf(const Source& drawing, pugi::xml_node root, const Sprite& sprite,
                              double pixelsPerUnit) {
    auto margins = fourNumbers(drawing, root, "data-slice");
    for (double& margin : margins) margin *= pixelsPerUnit;
    const auto [left, top, right, bottom] = margins;
    if (std::ranges::min(margins) < 0 || left + right > sprite.width || top + bottom > sprite.height)
        drawing.fail(drawing.lineOf("data-slice"), "the margins of data-slice do not fit into the drawing");
    return margins;
}

}  // namespace

Sprite renderSprite(const Job& job, const Source& drawing, const std::string& textureName,
                    const ArtSettings& settings) {
    const pugi::xml_document document = drawing.xml();
    const pugi::xml_node root = document.document_element();
    const auto viewBox = fourNumbers(drawing, root, "viewBox");

    Sprite sprite{.names = {textureName},
                  .width = viewBox[2] * settings.pixelsPerUnit,
                  .height = viewBox[3] * settings.pixelsPerUnit};
    if (sprite.width <= 0 || sprite.height <= 0)
        drawing.fail(drawing.lineOf("viewBox"), "the viewBox is empty");
    if (root.attribute("data-slice")) sprite.slice = sliceOf(drawing, root, sprite, settings.pixelsPerUnit);

    const double fittingOnAPage = LARGEST_SPRITE / std::max(sprite.width, sprite.height);
    const double scale = std::min(std::max(job.scale(), settings.sharpness), fittingOnAPage);
    const auto pixels = [scale](double length) { return std::max(1, int(std::lround(length * scale))); };
    sprite.picture =
        renderSvg(job.cache(), drawing.text, pixels(sprite.width), pixels(sprite.height), drawing.path);

    const PixelRect whole{0, 0, sprite.picture.width, sprite.picture.height};
    sprite.kept = settings.trim && !sprite.slice ? sprite.picture.visibleRect() : whole;
    return sprite;
}

}  // namespace pack
