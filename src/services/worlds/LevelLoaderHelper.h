#pragma once
#include "runtime/core/Object.h"
#include "services/worlds/LevelReplacer.h"

namespace game {

// Queues level files, together with the files that contain their replacement levels.
class LevelLoaderHelper : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelLoaderHelper";
    static LevelLoaderHelper& getInstance();

    void enqueueLevels(const std::vector<std::string>& fileNames);  // the caller must start the loading
    void unloadReplacementLevels();  // forgets which files were added; they stay loaded

private:
    LevelReplacer _replacer;
};

}  // namespace game
