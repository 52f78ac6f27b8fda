#include "services/texts/NameText.h"

#include "runtime/text/Utf8.h"
#include "services/Singleton.h"
#include "services/texts/TextManager.h"

namespace game {

// The text "name_initials" has one letter for each letter of the Latin alphabet.
static std::string initialText(char latin) {
    const std::string alphabet = Singleton::textManager().getText("name_initials");
    std::size_t at = 0;
    for (char letter = 'A'; letter < latin && at < alphabet.size(); ++letter)
        at += rt::letterAt(alphabet, at).bytes;
    return at < alphabet.size() ? alphabet.substr(at, rt::letterAt(alphabet, at).bytes) : "";
}

std::string nameText(std::string_view townsperson) {
    const std::string_view name = townsperson.substr(0, townsperson.find(' ')),
                           initial = townsperson.substr(name.size());  // " B."
    const std::string key = std::string("name_").append(name);
    TextManager& texts = Singleton::textManager();
    if (!texts.hasKey(key)) return std::string(townsperson);
    return initial.size() < 2 ? texts.getText(key) : texts.getText(key) + ' ' + initialText(initial[1]) + '.';
}

}  // namespace game
