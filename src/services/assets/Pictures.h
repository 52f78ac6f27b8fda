// PNG, JPEG, WebP and GIF, told apart by their first bytes. Damage, and a side longer than a texture's, are
// thrown as an rt::LoadError that names the source.
#pragma once
#include "runtime/paint/Texture.h"

namespace game {

rt::Bitmap decodePicture(std::string_view bytes, const std::string& sourceName);

// Reads only the size now, and the pixels when they are first drawn and after each loss of the graphics
// context. WebP goes to the phone's decoder.
rt::Texture textureOfPicture(std::string bytes, float scale, const std::string& sourceName);

}  // namespace game
