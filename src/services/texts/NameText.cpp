#include "services/texts/NameText.h"

#include "services/Singleton.h"
#include "services/texts/TextManager.h"

namespace game {

std::string nameText(std::string_view townsperson) {
    const std::string_view name = townsperson.substr(0, townsperson.find(' '));
    const std::string key = std::string("name_").append(name);
    TextManager& texts = Singleton::textManager();
    return texts.hasKey(key) ? texts.getText(key).append(townsperson.substr(name.size()))
                             : std::string(townsperson);
}

}  // namespace game
