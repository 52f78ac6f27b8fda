#pragma once
#include "runtime/files/FileBytes.h"
#include "services/assets/Pictures.h"

namespace game {

std::optional<rt::FileBytes> openSource(std::string_view source);

// As textureOfPicture does, of a file that is looked at again whenever its pixels are wanted.
rt::Texture textureOfFile(rt::FileBytes, float scale, const std::string& sourceName);

}  // namespace game
