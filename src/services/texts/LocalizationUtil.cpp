#include "services/texts/LocalizationUtil.h"

#include "data/StringUtil.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"

#include <algorithm>
#include <cstdlib>

namespace game::LocalizationUtil {
namespace {

using namespace SupportedLanguageAndLocale;

struct Tag {
    std::string language, region;
};

// Reads texts such as "de_AT.UTF-8@euro", "de-AT", or the first of a list: "de_AT:en".
Tag parseTag(std::string_view text) {
    const std::string tag = rt::StringUtil::replaceAll(text.substr(0, text.find_first_of(".@:")), "_", "-");
    const auto parts = rt::StringUtil::split(tag, '-');
    return {std::string(parts[0]), std::string(parts.size() > 1 ? parts[1] : "")};
}

Tag playersTag() {
    const rt::Value& fromLaunch = Singleton::gameConfig().LAUNCHVARS["fb_user_locale"];
    if (fromLaunch.toBool()) return parseTag(fromLaunch.text());
    // LANGUAGE comes last, because desktops set it by themselves. If it came first, the game would not be in
    // Japanese after `LANG=ja_JP.UTF-8 ./play`.
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG", "LANGUAGE"}) {
        const char* value = std::getenv(variable);
        const Tag tag = parseTag(value ? value : "");
        if (!tag.language.empty() && tag.language != "C" && tag.language != "POSIX") return tag;
    }
    return {};
}

}  // namespace

std::string mapLanguageAndLocale() {
    const std::string& chosen = Singleton::gameConfig().languageOverride;
    if (!chosen.empty()) return chosen;
    const auto [language, region] = playersTag();
    return std::string(map(language, region));
}

std::string preferredLanguage() {
    const auto [language, region] = playersTag();
    if (language.empty()) return std::string(EN_US);
    return region.empty() ? language : language + "-" + region;
}

std::string_view map(std::string_view language, std::string_view region) {
    for (const Code code : ALL_LANGUAGE_LOCALE)
        if (code.substr(0, 2) == language && code.substr(3) == region) return code;
    for (const Code code : DEFAULT_LANGUAGE_LOCALE)
        if (code.substr(0, 2) == language) return code;
    return EN_US;
}

bool isEmbeddedFont(std::string_view locale) {
    return std::ranges::count(EMBEDDED_LOCALES, locale) == 0;
}

bool isEULocale() {
    return std::ranges::count(ALL_EU_LOCALE, playersTag().region) > 0;
}

}  // namespace game::LocalizationUtil
