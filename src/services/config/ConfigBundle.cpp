#include "services/config/ConfigBundle.h"

#include "data/Errors.h"
#include "data/Log.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "services/config/ConfigsNames.h"
#include "services/texts/LocalizationUtil.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Config");

std::string unpack(const ConfigBundle::Source& source, const std::string& name) {
    const auto bytes = source(name);
    if (!bytes) throw rt::LoadError(name + ".data is missing");
    return rt::uncompress(*bytes, name + ".data");
}

Value readByName(const ConfigBundle::Source& source, const std::string& bundleName) {
    Value byName = Value::object();
    for (Value& document : rt::readAmf3Sequence(unpack(source, bundleName), bundleName + ".data")) {
        if (!document.has("fileName"))
            throw rt::LoadError("FatalError: There is a JSON file in '" + bundleName +
                                ".data' that couldn't be loaded, missing property 'fileName'");
        const std::string name = document["fileName"].toString();
        document.remove("fileName");
        byName.set(name, std::move(document));
    }
    return byName;
}

Value readTexts(const ConfigBundle::Source& source, std::string_view locale) {
    const std::string name = "TextConfig_" + std::string(locale);
    try {
        return rt::readAmf3(unpack(source, name), name + ".data");
    } catch (const rt::LoadError& error) {
        if (locale == SupportedLanguageAndLocale::EN_US) {
            LOG.error("%s; every text shows its key", error.what());
            return Value::object();
        }
        const std::string fallback(LocalizationUtil::fallbackOf(locale));
        LOG.warn("%s; the texts are those of %s", error.what(), fallback.c_str());
        return readTexts(source, fallback);
    }
}

// Returns the longest name that matches, because one character's name may be part of another's.
std::string_view characterOf(std::string_view body, const Value& characters) {
    std::string_view longest;
    for (const Value& character : characters.elements())
        if (character.text().size() > longest.size() && body.find(character.text()) != body.npos)
            longest = character.text();
    return longest;
}

// Adds the layout that shows each speaker: "vignette_orlo" for the body "orlo_body".
Value vignetteScreens(const Value& document) {
    Value screens = Value::array();
    for (Value screen : document["definitions"].elements()) {
        for (const std::string side : {"leftcharacter", "rightcharacter"}) {
            const auto character = characterOf(screen[side + "body"].text(), document["characters"]);
            if (!character.empty()) screen.set(side + "layout", "vignette_" + std::string(character));
        }
        screens.add(std::move(screen));
    }
    return screens;
}

}  // namespace

ConfigBundle ConfigBundle::load(const Source& source, std::string_view locale) {
    ConfigBundle bundle{readByName(source, "JSONData"), Value::object()};
    Value& documents = bundle.documents;
    documents.set(ConfigsNames::TEXT_CONFIG, readTexts(source, locale));
    documents.set(ConfigsNames::VIGNETTE_CONFIG, vignetteScreens(documents[ConfigsNames::VIGNETTE_CONFIG]));

    const Value layouts = readByName(source, "Layouts");
    for (auto [name, layout] : layouts.members()) bundle.layouts.set(name, layout.set("layoutName", name));
    return bundle;
}

}  // namespace game
