#include "services/assets/TextureAtlas.h"

#include "data/Log.h"

#include <cstdio>
#include <pugixml.hpp>

namespace game {
namespace {

constexpr rt::Logger LOG = rt::getLogger("Assets");
constexpr float SMALLEST_SCALE = 0.001f, LARGEST_SCALE = 1000;

// Also returns false if a number is NaN.
bool liesWithin(const rt::Rect& part, float width, float height) {
    constexpr float ROUNDING = 0.01f;
    return part.x >= 0 && part.y >= 0 && part.width > 0 && part.height > 0 &&
           part.x + part.width <= width + ROUNDING && part.y + part.height <= height + ROUNDING;
}

rt::Texture withSlices(const rt::Texture& texture, const char* text) {
    rt::Margins slices;
    const bool read =
        std::sscanf(text, "%f %f %f %f", &slices.left, &slices.top, &slices.right, &slices.bottom) == 4;
    const auto fit = [](float first, float second, float length) {
        return first >= 0 && second >= 0 && first + second <= length + 1;
    };
    if (!read || !fit(slices.left, slices.right, texture.width()) ||
        !fit(slices.top, slices.bottom, texture.height()))
        throw rt::LoadError("its slice is not four margins within the picture");
    return texture.withSlices(slices);
}

rt::Texture readRegion(const rt::Texture& page, pugi::xml_node node) {
    const auto number = [node](const char* name, float otherwise = 0) {
        return node.attribute(name).as_float(otherwise);
    };
    const rt::Rect pixels{number("x"), number("y"), number("width"), number("height")};
    if (!liesWithin(pixels, page.width() * page.scale(), page.height() * page.scale()))
        throw rt::LoadError("it lies outside the page");

    const rt::Rect kept{number("trimLeft"), number("trimTop"), pixels.width, pixels.height};
    const rt::Rect frame{-kept.x, -kept.y, number("fullWidth", kept.width),
                         number("fullHeight", kept.height)};
    if (!liesWithin(kept, frame.width, frame.height) || std::isinf(frame.width + frame.height))
        throw rt::LoadError("it lies outside its full size");

    const float scale = number("scale", page.scale());
    if (!(scale >= SMALLEST_SCALE && scale <= LARGEST_SCALE))
        throw rt::LoadError("its scale is out of range");

    const rt::Texture region = page.region(pixels, frame).withScale(scale);
    const pugi::xml_attribute slice = node.attribute("slice");
    return slice ? withSlices(region, slice.value()) : region;
}

}  // namespace

TextureAtlas::TextureAtlas(rt::Texture page, pugi::xml_node description) : _page(std::move(page)) {
    for (const pugi::xml_node node : description.children("Region")) {
        const rt::Name name = rt::Name::of(node.attribute("name").value());
        try {
            _regions.emplace(name.hash(), readRegion(_page, node).withName(name));
        } catch (const rt::LoadError& error) {
            LOG.error("Atlas '%s', region '%s': %s", _page.name().text(), name.text(), error.what());
        }
    }
}

const rt::Texture* TextureAtlas::findRegion(std::string_view name) const {
    const auto region = _regions.find(rt::Name::hashOf(name));
    return region == _regions.end() ? nullptr : &region->second;
}

void TextureAtlas::addNamesTo(std::vector<std::string>& names, std::string_view prefix) const {
    for (const auto& [hash, region] : _regions)
        if (std::string_view(region.name()).starts_with(prefix)) names.emplace_back(region.name());
}

}  // namespace game
