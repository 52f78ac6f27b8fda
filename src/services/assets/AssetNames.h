// What a file's name tells: the asset in it, its scene, and the scale of its picture.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace game {

// "spritesheets/perm-0.png?v=3" has the name "perm-0" and the extension "png". Both functions throw
// std::invalid_argument if the text does not end in a file's name.
std::string getBasenameFromUrl(std::string_view url);
std::string getExtensionFromUrl(std::string_view url);

// "uiMap-1.png" belongs to "uiMap", "sounds-perm-2.zlib" to "sounds-perm", "C-1153-0.png" to "C-1153".
std::string getSceneFromFileName(std::string_view fileName);

// Texture pixels for each stage pixel: 2 for "sky-0-s2", a quarter for "sky-0-x4".
std::optional<float> getScale(std::string_view assetName);

}  // namespace game
