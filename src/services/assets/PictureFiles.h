#pragma once
#include "runtime/files/FileBytes.h"
#include "services/assets/Pictures.h"

namespace game {

std::optional<rt::FileBytes> openSource(std::string_view source);

// Like textureOfPicture, but reads the file again whenever its pixels are needed.
rt::Texture textureOfFile(rt::FileBytes, float scale, const std::string& sourceName);

}  // namespace game
