// Pictures and fonts are decoded only when they are drawn, which is too late to tell the player. Their
// formats carry checksums, and those are quick to test. Both throw an rt::LoadError with the source and the
// byte, and let files of another format pass.
#pragma once
#include <string>

namespace game {

void checkPngChunks(std::string_view bytes, const std::string& sourceName);
void checkFontTables(std::string_view bytes, const std::string& sourceName);

}  // namespace game
