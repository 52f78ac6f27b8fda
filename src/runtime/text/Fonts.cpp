#include "runtime/text/Fonts.h"

#include "data/Errors.h"
#include "data/Log.h"
#include "runtime/text/GlyphPages.h"
#include "runtime/text/OutlineFace.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Fonts");
constexpr const char* PLAIN_FAMILY = "sans-serif";

using Pattern = std::unique_ptr<FcPattern, void (*)(FcPattern*)>;

const FcChar8* fcText(const std::string& text) {
    return reinterpret_cast<const FcChar8*>(text.c_str());
}

std::string textOf(FcPattern* pattern, const char* property, int index = 0) {
    FcChar8* text = nullptr;
    return FcPatternGetString(pattern, property, index, &text) == FcResultMatch
               ? reinterpret_cast<char*>(text)
               : "";
}

bool isOfFamily(FcPattern* font, const std::string& family) {
    for (int i = 0; !textOf(font, FC_FAMILY, i).empty(); ++i)
        if (FcStrCmpIgnoreCase(fcText(textOf(font, FC_FAMILY, i)), fcText(family)) == 0) return true;
    return false;
}

}  // namespace

struct Fonts::Libraries {
    FT_Library freeType = nullptr;
    FcConfig* deviceFonts = nullptr;  // loaded when first needed, because that takes a while

    Libraries() { require(FT_Init_FreeType(&freeType) == 0, "FreeType does not start"); }
    ~Libraries() {
        if (deviceFonts) FcConfigDestroy(deviceFonts);
        FT_Done_FreeType(freeType);
    }
    FcConfig* config() { return deviceFonts ? deviceFonts : deviceFonts = FcInitLoadConfigAndFonts(); }
};

Fonts::Fonts() : _libraries(std::make_unique<Libraries>()), _glyphPages(std::make_unique<GlyphPages>()) {}

Fonts::~Fonts() = default;

void Fonts::add(std::string_view name, SharedBytes bytes) {
    try {
        _faces.push_back(std::make_unique<OutlineFace>(_libraries->freeType, std::move(bytes)));
    } catch (const LoadError& error) {
        throw LoadError(std::string(name) + ": " + error.what());
    }
    _added.push_back(_byName[std::string(name)] = _faces.back().get());
    ++_revision;
}

void Fonts::add(std::string_view name, std::unique_ptr<FontFace> face) {
    _byName[std::string(name)] = _faces.emplace_back(std::move(face)).get();
    ++_revision;
}

void Fonts::alias(std::string_view name, std::string_view meaning) {
    _aliases[std::string(name)] = meaning;
    ++_revision;
}

bool Fonts::has(std::string_view name) const {
    return _byName.contains(name) || _aliases.contains(name);
}

std::vector<std::string> Fonts::deviceFonts() {
    std::set<std::string> families;
    if (const FcFontSet* all = FcConfigGetFonts(_libraries->config(), FcSetSystem))
        for (FcPattern* font : std::span(all->fonts, std::size_t(all->nfont)))
            families.insert(textOf(font, FC_FAMILY));
    return {families.begin(), families.end()};
}

void Fonts::setLanguage(std::string_view language) {
    _language = language;
    _deviceFaceOf.clear();
    _lastDeviceFace = nullptr;
    _byFamily.clear();
    ++_revision;
}

FontFace& Fonts::face(std::string_view name) {
    constexpr int LONGEST_CHAIN = 8;
    for (int i = 0; i < LONGEST_CHAIN && _aliases.contains(name); ++i) name = _aliases.find(name)->second;
    if (const auto added = _byName.find(name); added != _byName.end()) return *added->second;

    if (name.empty() && !_added.empty()) return *_added.front();
    auto family = _byFamily.find(name);
    if (family == _byFamily.end()) {
        const bool plain = name.empty() || name == "_sans";
        family = _byFamily.emplace(name, deviceFace(plain ? PLAIN_FAMILY : std::string(name), 'a')).first;
    }
    if (family->second) return *family->second;
    if (name.empty()) throw LoadError("there is no font, neither in the package nor on this machine");
    return face("");
}

FontFace& Fonts::faceFor(char32_t letter, FontFace& wanted) {
    if (letter <= ' ' || wanted.has(letter)) return wanted;
    for (FontFace* added : _added)
        if (added->has(letter)) return *added;

    const auto [known, fresh] = _deviceFaceOf.try_emplace(letter);
    if (fresh) {
        // The font that had the last missing letter most likely has this one too.
        if (!_lastDeviceFace || !_lastDeviceFace->has(letter))
            _lastDeviceFace = deviceFace(PLAIN_FAMILY, letter);
        known->second = _lastDeviceFace;
        if (!known->second) LOG.warn("No font has the letter U+%04X", unsigned(letter));
    }
    return known->second ? *known->second : wanted;
}

// Finds a font of this machine, extra bold if possible, because all lettering of the game is bold.
FontFace* Fonts::deviceFace(const std::string& family, char32_t letter) {
    const Pattern wanted(FcPatternCreate(), FcPatternDestroy);
    FcCharSet* letters = FcCharSetCreate();
    FcCharSetAddChar(letters, letter);
    FcPatternAddCharSet(wanted.get(), FC_CHARSET, letters);
    FcCharSetDestroy(letters);
    FcPatternAddString(wanted.get(), FC_FAMILY, fcText(family));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, FC_WEIGHT_EXTRABOLD);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, FcTrue);
    if (!_language.empty()) FcPatternAddString(wanted.get(), FC_LANG, fcText(_language));
    FcConfigSubstitute(_libraries->config(), wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcResult result;
    const Pattern found(FcFontMatch(_libraries->config(), wanted.get(), &result), FcPatternDestroy);
    if (!found || (family != PLAIN_FAMILY && !isOfFamily(found.get(), family))) return nullptr;

    OutlineFace::File file{textOf(found.get(), FC_FILE)};
    FcPatternGetInteger(found.get(), FC_INDEX, 0, &file.index);
    FontFace*& face = _byFile[file.path + "#" + std::to_string(file.index)];
    try {
        if (!face)
            face = _faces.emplace_back(std::make_unique<OutlineFace>(_libraries->freeType, file)).get();
    } catch (const LoadError& error) {
        LOG.warn("%s: %s", file.path.c_str(), error.what());
    }
    return face && face->has(letter) ? face : nullptr;
}

}  // namespace rt
