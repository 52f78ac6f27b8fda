// Pictures and fonts are decoded only when they are drawn, which is too late to tell the player about damage.
// Their formats contain checksums, which are quick to test. Both functions throw an rt::LoadError with the
// source and the position, and ignore files of other formats.
#pragma once
#include <string>

namespace game {

void checkPngChunks(std::string_view bytes, const std::string& sourceName);
void checkFontTables(std::string_view bytes, const std::string& sourceName);

}  // namespace game
