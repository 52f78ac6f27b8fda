#pragma once
#include "core/Source.h"

namespace pack {

// The popups of campaigns, {"name": popup}. An asset that names one of the document's "styles" gets that
// style's members, and an address without a host is a file below content/server/files. A "localizeKey"
// becomes the "text" in all languages, {locale: text}, of which the server hands out one.
std::string popupsWrittenOut(const Source&, const rt::Value& texts);

}  // namespace pack
