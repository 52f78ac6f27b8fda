#pragma once
#include "data/StringUtil.h"
#include "runtime/core/Object.h"

#include <set>

namespace game {

// The game's texts by key, in the player's language or else in English: content/texts/<locale>.json. "%vc" is
// replaced by the name of the currency.
class TextManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "TextManager";

    explicit TextManager(rt::Value table = {});  // key -> locale -> text; if empty, the game's texts

    // If a key has no text, this returns "<key> is missing", and logs it once. Use hasKey to choose between
    // keys.
    std::string getText(std::string_view key);
    std::string getLocalizedText(std::string_view key) { return getText(key); }

    // `getText("level_number", 12)` also replaces "%v0", "%v1", ...
    template <class... Arguments> std::string getText(std::string_view key, const Arguments&... arguments) {
        return rt::StringUtil::replace(getText(key), arguments...);
    }

    bool hasKey(std::string_view key) { return table().has(key); }
    std::vector<std::string> getKeys();  // sorted
    std::vector<std::string> getLocales();
    std::string_view getLoadingText() const;  // works before the texts are loaded; empty for some locales

    const std::string& locale() const { return _locale; }
    void setLocale(std::string_view locale) { _locale = locale; }

private:
    const rt::Value& table();
    std::string lookUp(std::string_view key);

    rt::Value _table;
    std::string _locale;
    std::set<std::string> _reportedMissing;
};

}  // namespace game
