#include "features/story/Vignettes.h"

#include "data/StringUtil.h"
#include "services/ServicesManager.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"

namespace game {

using rt::Value;

VignetteManager& Singleton::vignetteManager() {
    return service<VignetteManager>();
}

Value VignetteManager::vignetteConfig() {
    return BootstrapConfig::getConfig(ConfigsNames::VIGNETTE_CONFIG);
}

std::vector<Value> VignetteManager::rowsOf(std::string_view vignetteKey) {
    std::vector<Value> rows;
    if (vignetteKey.empty()) return rows;
    const Value all = vignetteConfig();
    std::ranges::copy_if(all.elements(), std::back_inserter(rows),
                         [&](const Value& row) { return row["vignettekey"].text() == vignetteKey; });
    return rows;
}

bool VignetteManager::checkVignetteEnabled(std::string_view vignetteKey) const {
    const std::vector<Value> rows = rowsOf(vignetteKey);
    return !rows.empty() && rows.front()["enabled"].toBool();
}

void VignetteDataManager::appendImages(const Value& row, std::vector<std::string>& images) {
    for (const char* field : {"background", "leftcharacterbody", "leftcharacterhead", "rightcharacterbody",
                              "rightcharacterhead"}) {
        const std::string_view name = row[field].text();
        if (!name.empty() && std::ranges::find(images, name) == images.end()) images.emplace_back(name);
    }
}

void VignetteDataManager::enqueueAssets(int episode, std::string_view vignetteKey) {
    unloadAssets();
    const auto appendVignette = [this](std::string_view key) {
        for (const Value& row : VignetteManager::rowsOf(key)) appendImages(row, _loadedImages);
    };
    std::ranges::for_each(vignettesOfEvents(), appendVignette);
    appendVignette(vignetteKey);
    const Value rows = vignetteKey.empty() ? VignetteManager::vignetteConfig() : Value();
    const std::string ofTheWorld = rt::StringUtil::replace("v_world%v0_", episode);
    for (const Value& row : rows.elements())
        if (row["vignettekey"].text().find(ofTheWorld) != std::string_view::npos)
            appendImages(row, _loadedImages);

    appendImages(Value::object({{"background", VignettePopup::DEFAULT_BG}}), _loadedImages);
    Singleton::assetLoader().enqueueVignetteScenes(_loadedImages);
}

void VignetteDataManager::unloadAssets() {
    Singleton::assetLoader().unloadVignettesScenes(std::exchange(_loadedImages, {}));
}

}  // namespace game
