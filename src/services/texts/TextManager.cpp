#include "services/texts/TextManager.h"

#include "data/Log.h"
#include "data/ObjectUtil.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/texts/LocalizationUtil.h"

namespace game {

using namespace SupportedLanguageAndLocale;

static constexpr rt::Logger LOG = rt::getLogger("Texts");

static constexpr std::string_view CURRENCY = "%vc";

static constexpr std::pair<Code, std::string_view> LOADING_TEXTS[] = {
    {EN_US, "Loading..."},  {DE_DE, "Lädt ..."},     {FR_FR, "Chargement..."}, {IT_IT, "Caricamento..."},
    {ES_ES, "Cargando..."}, {ES_LA, "Cargando..."},  {PT_BR, "Carregando..."}, {KO_KR, "불러오는 중..."},
    {JA_JP, "ロード中..."}, {DA_DK, "Indlæser ..."}, {FI_FI, "Ladataan..."},   {NB_NO, "Laster ..."},
    {SV_SE, "Laddar..."},   {RU_RU, "Загрузка..."}};

TextManager& Singleton::textManager() {
    return servicesManager().getService<TextManager>();
}

TextManager::TextManager(rt::Value table)
    : _table(std::move(table)), _locale(Singleton::gameConfig().language) {}

// The same table is used for the whole run, so that no text changes while the player looks at it.
const rt::Value& TextManager::table() {
    if (_table.empty()) _table = BootstrapConfig::getConfig(ConfigsNames::TEXT_CONFIG);
    return _table;
}

std::string TextManager::getText(std::string_view key) {
    std::string text = lookUp(key);
    if (text.find(CURRENCY) == text.npos) return text;
    return rt::StringUtil::replaceAll(text, CURRENCY, lookUp("virtual_currency_name"));
}

std::string TextManager::lookUp(std::string_view key) {
    const rt::Value& entry = table()[key];
    for (const Code locale : {Code(_locale), LocalizationUtil::fallbackOf(_locale), EN_US})
        if (entry.has(locale)) return entry[locale].toString();
    const std::string name(key);
    if (_reportedMissing.insert(name).second) LOG.warn("There is no text \"%s\"", name.c_str());
    return name + " is missing";
}

std::vector<std::string> TextManager::getKeys() {
    auto keys = rt::ObjectUtil::objectKeyToArray(table());
    std::ranges::sort(keys);
    return keys;
}

std::vector<std::string> TextManager::getLocales() {
    const auto entries = table().members();
    return rt::ObjectUtil::objectKeyToArray(entries.empty() ? rt::Value() : entries.front().value);
}

std::string_view TextManager::getLoadingText() const {
    for (const auto& [locale, text] : LOADING_TEXTS)
        if (locale == _locale) return text;
    return {};
}

}  // namespace game
