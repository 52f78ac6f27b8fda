#include "services/config/ReadBundle.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

namespace game {

std::future<ConfigBundle> readBundle(AssetManager& assets) {
    const std::string language(Singleton::gameConfig().language);
    std::map<std::string, std::string> loaded;
    for (const std::string& name :
         {std::string("JSONData"), std::string("Layouts"), "TextConfig_" + language})
        if (const std::string* bytes = assets.getByteArray(name)) {
            loaded[name] = *bytes;
            assets.removeByteArray(name);
        }
    const rt::Folder& package = rt::runtime().package();
    return std::async(std::launch::async, [loaded = std::move(loaded), language, &package] {
        const auto take = [&](const std::string& name) {
            const auto found = loaded.find(name);
            return found == loaded.end() ? package.read("JSONData/" + name + ".data") : found->second;
        };
        return ConfigBundle::load(take, language);
    });
}

}  // namespace game
