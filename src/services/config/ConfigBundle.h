#pragma once
#include "data/Value.h"

#include <functional>
#include <optional>

namespace game {

// The documents, texts and layouts of the package, decoded.
struct ConfigBundle {
    rt::Value documents;  // by name; the texts of one language are the document "TextConfig"
    rt::Value layouts;

    // The compressed bytes of "JSONData", "Layouts" or "TextConfig_<locale>".
    using Source = std::function<std::optional<std::string>(const std::string& name)>;

    // Throws a LoadError. Missing or damaged texts are replaced by the English ones.
    static ConfigBundle load(const Source&, std::string_view locale);
};

}  // namespace game
