// STAND-IN
#pragma once
#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/assets/AssetNames.h"
#include "services/assets/AssetSources.h"

namespace game {

// Nothing is downloaded: a world is there if the package has its levels.
class DLCManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "DLCManager";

    void initDLC() {}
    bool hasSpritesheets(std::vector<std::string> scenes) const {
        for (const std::string& file : listSources("spritesheets/"))
            std::erase(scenes, getSceneFromFileName(file.substr(file.rfind('/') + 1)));
        return scenes.empty();
    }
    bool isWorldLoaded(int world) const {
        return rt::runtime().package().exists("levels/episode_" + std::to_string(world) + ".zobj");
    }
};

}  // namespace game
