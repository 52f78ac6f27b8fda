#include "services/texts/FontsManager.h"

#include "runtime/Runtime.h"
#include "runtime/text/Fonts.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/texts/LocalizationUtil.h"

#include <algorithm>

namespace game {
namespace {

constexpr std::string_view TITLE_FACE = "ReggaeOne-Regular";
constexpr std::string_view TEXT_FACE = "Dosis-ExtraBold";
constexpr std::string_view CYRILLIC_TEXT_FACE = "Noto Sans CJK JP";  // the device's font, not the game's

constexpr std::pair<std::string_view, std::string_view> DEVICE_FONTS[] = {{"ja-JP", "meiryo"},
                                                                          {"ko-KR", "210 Sunflower"},
                                                                          {"th-TH", "CS ChatThaiUI"},
                                                                          {"zh-CN", "Noto Sans CJK SC"},
                                                                          {"zh-TW", "Noto Sans CJK TC"}};

// Russian sentences use a font of the device. The game's text font has no Cyrillic letters, and its title
// font is hard to read in a sentence: the "л" looks like a "п".
void nameFaces(rt::Fonts& fonts, std::string_view locale) {
    const std::string_view textFace =
        locale == SupportedLanguageAndLocale::RU_RU ? CYRILLIC_TEXT_FACE : TEXT_FACE;
    fonts.alias(Fonts::rizuz_header, TITLE_FACE);
    for (const char* name :
         {Fonts::contemp_stroke_86, Fonts::contemp_white_86, Fonts::contemp_nodelevel_text})
        fonts.alias(name, textFace);
}

}  // namespace

FontsManager& Singleton::fontsManager() {
    return servicesManager().getService<FontsManager>();
}

void FontsManager::init() {
    rt::Fonts& fonts = rt::runtime().fonts();
    const std::string& locale = Singleton::gameConfig().language;
    fonts.setLanguage(locale.substr(0, 2));
    nameFaces(fonts, locale);

    // Listing the device's fonts takes a while, so it happens only if the language needs one.
    for (const auto& [itsLocale, family] : DEVICE_FONTS)
        if (itsLocale == locale && std::ranges::count(fonts.deviceFonts(), family) > 0)
            Singleton::fontsManager()._deviceFont = family;
}

std::string FontsManager::getFontNameByLanguage(std::string_view fontName) {
    if (LocalizationUtil::isEmbeddedFont(Singleton::gameConfig().language)) return std::string(fontName);
    return Singleton::fontsManager()._deviceFont;
}

}  // namespace game
