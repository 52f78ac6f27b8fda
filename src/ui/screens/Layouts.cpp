#include "ui/screens/Layouts.h"

#include "data/Log.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

#include <pugixml.hpp>

namespace game {

namespace {
constexpr rt::Logger LOG = rt::getLogger("Layouts");
}

Layouts::Entries& Layouts::entries() {
    return Singleton::servicesManager().getService<Layouts>()._entries;
}

Layout Layouts::portrait(std::string_view documentName) {
    loadLayouts(documentName, Singleton::assetManager().getXml(documentName).get());
    const Entry* entry = getLayouts(documentName);
    return entry ? entry->portrait : Layout();
}

void Layouts::loadLayouts(std::string_view owner, const pugi::xml_document* portrait,
                          const pugi::xml_document* landscape) {
    if (getLayouts(owner)) return;
    const std::string name(owner);
    if (!portrait) return LOG.error("The screen layout of \"%s\" is not loaded", name.c_str());
    Entry& entry = entries()[name];
    entry.portrait = Layout::read(portrait->document_element());
    if (landscape) entry.landscape = Layout::read(landscape->document_element());
}

const Layouts::Entry* Layouts::getLayouts(std::string_view owner) {
    const auto found = entries().find(owner);
    return found == entries().end() ? nullptr : &found->second;
}

void Layouts::unloadLayout(std::string_view owner) {
    entries().erase(std::string(owner));
}

}  // namespace game
