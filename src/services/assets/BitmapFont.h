#pragma once
#include "runtime/text/BitmapFace.h"

namespace pugi {
class xml_node;
}

namespace game {

// Reads a font's description in the XML layout of BMFont. All letters must be on one page. Throws an
// rt::LoadError.
std::unique_ptr<rt::BitmapFace> readBitmapFont(const rt::Texture& page, pugi::xml_node font);

}  // namespace game
