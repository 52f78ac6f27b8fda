// Decides which language the game uses.
#pragma once
#include <array>
#include <string>
#include <string_view>

namespace game {

namespace SupportedLanguageAndLocale {
using Code = std::string_view;
constexpr Code EN_US = "en-US", ES_ES = "es-ES", ES_LA = "es-LA", PT_BR = "pt-BR", DE_DE = "de-DE";
constexpr Code FR_FR = "fr-FR", IT_IT = "it-IT", NB_NO = "nb-NO", SV_SE = "sv-SE", DA_DK = "da-DK";
constexpr Code FI_FI = "fi-FI", RU_RU = "ru-RU", JA_JP = "ja-JP", KO_KR = "ko-KR", TL_PH = "tl-PH";

inline constexpr std::array ALL_LANGUAGE_LOCALE{EN_US, ES_ES, ES_LA, PT_BR, DE_DE, FR_FR, IT_IT, NB_NO,
                                                SV_SE, DA_DK, FI_FI, RU_RU, JA_JP, KO_KR, TL_PH};

// For each language, the locale that is used in regions without a locale of their own.
inline constexpr std::array DEFAULT_LANGUAGE_LOCALE{EN_US, ES_LA, PT_BR, DE_DE, FR_FR, IT_IT, NB_NO,
                                                    SV_SE, DA_DK, FI_FI, RU_RU, JA_JP, KO_KR, TL_PH};

inline constexpr std::array EMBEDDED_LOCALES{JA_JP, KO_KR};  // misnamed: these use the device's fonts

inline constexpr std::array<Code, 32> ALL_EU_LOCALE{
    "BE", "BG", "CZ", "DK", "DE", "EE", "IE", "GR", "ES", "FR", "HR", "IT", "CY", "LV", "LT", "LU",
    "HU", "MT", "NL", "AT", "PL", "PT", "RO", "SI", "SK", "FI", "SE", "GB", "IS", "LI", "NO", "CH"};
}  // namespace SupportedLanguageAndLocale

namespace LocalizationUtil {

// The game's locale for this player. It depends on the first of these that is set: GameConfig's override, the
// launch variable "fb_user_locale", LC_ALL, LC_MESSAGES, LANG, LANGUAGE.
std::string mapLanguageAndLocale();
std::string preferredLanguage();  // such as "nl-BE", even if the game has no such language
std::string_view map(std::string_view language, std::string_view region);

// The locale whose texts replace missing ones: Spain's for Latin American Spanish, otherwise English.
constexpr std::string_view fallbackOf(std::string_view locale) {
    using namespace SupportedLanguageAndLocale;
    return locale == ES_LA ? ES_ES : EN_US;
}

bool isEmbeddedFont(std::string_view locale);
bool isEULocale();

}  // namespace LocalizationUtil

}  // namespace game
