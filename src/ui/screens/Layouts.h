#pragma once
#include "runtime/core/Object.h"
#include "ui/screens/Layout.h"

#include <map>
#include <optional>

namespace pugi {
class xml_document;
}

namespace game {

// The screen layouts that have been read, by the name of the screen that owns them.
class Layouts : public rt::Object {
public:
    static constexpr rt::Name NAME = "Layouts";

    struct Entry {
        Layout portrait;
        std::optional<Layout> landscape;
    };

    // A copy of that document, which is read only once. A missing one is logged, and the layout is empty.
    static Layout portrait(std::string_view documentName);

    // The first load of a name wins. Without a portrait document nothing is stored.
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
