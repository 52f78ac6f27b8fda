// What a file's name says: the asset it becomes, the scene it belongs to, the scale of its picture.
#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace game {

// "spritesheets/perm-0.png?v=3" has the name "perm-0" and the extension "png". Both throw
// std::invalid_argument for a text that ends in no file's name.
std::string getBasenameFromUrl(std::string_view url);
std::string getExtensionFromUrl(std::string_view url);

// "uiMap-1.png" belongs to "uiMap", "sounds-perm-2.zlib" to "sounds-perm", "C-1153-0.png" to "C-1153".
std::string getSceneFromFileName(std::string_view fileName);

// Texture pixels for each stage pixel: "sky-0-s2" has 2, "sky-0-x4" a quarter.
std::optional<float> getScale(std::string_view assetName);

}  // namespace game
