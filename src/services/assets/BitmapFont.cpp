#include "services/assets/BitmapFont.h"

#include <pugixml.hpp>

namespace game {
namespace {

float pixelsIn(pugi::xml_node node, const char* attribute) {
    const float pixels = node.attribute(attribute).as_float();
    if (std::abs(pixels) <= rt::MAX_TEXTURE_SIZE) return pixels;
    throw rt::LoadError(std::string(attribute) + " at byte " + std::to_string(node.offset_debug()) +
                        " is out of range");
}

rt::Texture pictureOf(pugi::xml_node letter, const rt::Texture& page) {
    const rt::Rect area{pixelsIn(letter, "x"), pixelsIn(letter, "y"), pixelsIn(letter, "width"),
                        pixelsIn(letter, "height")};
    if (area.width < 1 || area.height < 1) return {};
    const rt::Texture pixels = page.withScale(1);
    if (area.x < 0 || area.y < 0 || area.x + area.width > pixels.width() ||
        area.y + area.height > pixels.height())
        throw rt::LoadError("the letter at byte " + std::to_string(letter.offset_debug()) +
                            " lies outside the page");
    return pixels.cut(area);
}

}  // namespace

std::unique_ptr<rt::BitmapFace> readBitmapFont(const rt::Texture& page, pugi::xml_node font) {
    const float size = std::abs(pixelsIn(font.child("info"), "size"));  // some tools write a negative size
    if (size < 1) throw rt::LoadError("its info names no size");
    const float baseline = pixelsIn(font.child("common"), "base");

    auto face = std::make_unique<rt::BitmapFace>(size);
    for (const pugi::xml_node letter : font.child("chars").children("char")) {
        const rt::Point corner{pixelsIn(letter, "xoffset"), pixelsIn(letter, "yoffset") - baseline};
        face->addLetter(letter.attribute("id").as_uint(),
                        {pictureOf(letter, page), corner, pixelsIn(letter, "xadvance")});
    }
    for (const pugi::xml_node pair : font.child("kernings").children("kerning"))
        face->addKerning(pair.attribute("first").as_uint(), pair.attribute("second").as_uint(),
                         pixelsIn(pair, "amount"));
    return face;
}

}  // namespace game
