#pragma once
#include "core/Source.h"

namespace pack {

// Returns the popups of campaigns as the server needs them, {"name": popup}. An asset with a "style" gets the
// members of that style, and the name of a file in content/server/files becomes its address. A "localizeKey"
// becomes the "text" in all languages, {locale: text}, from which the server picks the player's.
std::string popupsWrittenOut(const Source&, const rt::Value& texts);

}  // namespace pack
