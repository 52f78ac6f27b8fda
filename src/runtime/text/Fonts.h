#pragma once
#include "data/SharedBytes.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace rt {

class FontFace;
class GlyphPages;

// Fonts by name. A name is looked for among the aliases, then among the added fonts, then among the families
// of this machine ("_sans" is its plain one); a name found nowhere means the default font, the first that was
// added. A letter that a font lacks comes from the other added fonts, in order, then from this machine's.
class Fonts {
public:
    Fonts();
    Fonts(const Fonts&) = delete;
    ~Fonts();

    void add(std::string_view name, SharedBytes);                // TrueType or OpenType; throws a LoadError
    void add(std::string_view name, std::unique_ptr<FontFace>);  // used only where it is asked for by name
    void alias(std::string_view name, std::string_view meaning);
    bool has(std::string_view name) const;
    std::vector<std::string> deviceFonts();  // families

    // "ja", "ko", ...: some letters look different in each, so this picks the right font of this machine.
    void setLanguage(std::string_view);

    FontFace& face(std::string_view name);
    FontFace& faceFor(char32_t letter, FontFace& wanted);
    GlyphPages& glyphPages() { return *_glyphPages; }
    int revision() const { return _revision; }  // texts are laid out again when it changes

private:
    struct Libraries;
    FontFace* deviceFace(const std::string& family, char32_t letter);

    std::unique_ptr<Libraries> _libraries;
    std::vector<std::unique_ptr<FontFace>> _faces;  // none is ever dropped: laid-out texts point to them
    std::vector<FontFace*> _added;
    std::map<std::string, FontFace*, std::less<>> _byName, _byFamily, _byFile;
    std::map<std::string, std::string, std::less<>> _aliases;
    std::map<char32_t, FontFace*> _deviceFaceOf;
    FontFace* _lastDeviceFace = nullptr;
    std::unique_ptr<GlyphPages> _glyphPages;
    std::string _language;
    int _revision = 0;
};

}  // namespace rt
