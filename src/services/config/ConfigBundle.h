#pragma once
#include "data/Value.h"

#include <functional>
#include <optional>

namespace game {

// The package's documents, texts and layouts, decoded.
struct ConfigBundle {
    rt::Value documents;  // by name; "TextConfig" has the texts of one language
    rt::Value layouts;

    // Returns the compressed bytes of "JSONData", "Layouts" or "TextConfig_<locale>".
    using Source = std::function<std::optional<std::string>(const std::string& name)>;

    // Throws a LoadError if the documents or layouts are missing or damaged. Missing or damaged texts are
    // replaced by those of `fallbackOf(locale)`.
    static ConfigBundle load(const Source&, std::string_view locale);
};

}  // namespace game
