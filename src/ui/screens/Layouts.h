#pragma once
#include "runtime/core/Object.h"
#include "ui/screens/Layout.h"

#include <map>
#include <optional>

namespace pugi {
class xml_document;
}

namespace game {

// The screen layouts that have been read, by the document's name.
class Layouts : public rt::Object {
public:
    static constexpr rt::Name NAME = "Layouts";

    struct Entry {
        Layout portrait;
        std::optional<Layout> landscape;
    };

    // Returns a copy of the document, which is read only once. If it is missing, that is logged, and the
    // layout is empty.
    static Layout portrait(std::string_view documentName);

    // Keeps the first layout that is loaded for a name. Without a portrait document it stores nothing.
    static void loadLayouts(std::string_view owner, const pugi::xml_document* portrait,
                            const pugi::xml_document* landscape = nullptr);
    static const Entry* getLayouts(std::string_view owner);
    static void unloadLayout(std::string_view owner);

private:
    using Entries = std::map<std::string, Entry, std::less<>>;
    static Entries& entries();

    Entries _entries;
};

}  // namespace game
