// The story's pictures are loaded in groups, which the asset loader calls scenes.
#pragma once
#include "services/Singleton.h"
#include "services/assets/BaseAssetLoader.h"

namespace game::StoryAssets {

inline const std::string THEATRE = "narrative", SEASONAL_COVERS = "narrativeCoverSeason_seasonal";

inline std::string sceneOfSkin(std::string_view skin) {
    return std::string("narrativeSeasonal_").append(skin);
}

// Loads a group that the hub may not have loaded: after a deep link, or for a season that has just begun.
inline void need(const std::string& scene) {
    if (!Singleton::assetLoader().sceneExists(scene)) Singleton::assetLoader().loadSceneAtOnce(scene);
}

}  // namespace game::StoryAssets
