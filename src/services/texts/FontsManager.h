#pragma once
#include "runtime/core/Object.h"

#include <string>

namespace game {

// The fonts that layouts and screens ask for.
namespace Fonts {
constexpr const char* rizuz_header = "Rizuz_header";                      // titles and big numbers
constexpr const char* contemp_stroke_86 = "contemp_stroke_86";            // buttons and labels
constexpr const char* contemp_white_86 = "contemp_white_86";              // running text
constexpr const char* contemp_nodelevel_text = "contemp_nodelevel_text";  // level numbers
}  // namespace Fonts

// Chooses between the packaged fonts and the device's, according to the player's language.
class FontsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "FontsManager";

    static void init();  // call it when the language is known, and before any text is shown
    static std::string getFontNameByLanguage(std::string_view fontName);

private:
    std::string _deviceFont = "_sans";
};

}  // namespace game
