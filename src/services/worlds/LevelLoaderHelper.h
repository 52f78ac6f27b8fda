#pragma once
#include "runtime/core/Object.h"
#include "services/worlds/LevelReplacer.h"

namespace game {

// Queues level files, and with them those that their replaced levels come from.
class LevelLoaderHelper : public rt::Object {
public:
    static constexpr rt::Name NAME = "LevelLoaderHelper";
    static LevelLoaderHelper& getInstance();

    void enqueueLevels(const std::vector<std::string>& fileNames);  // the caller runs the load
    void unloadReplacementLevels();  // forgets which were added; level files are permanent, and stay

private:
    LevelReplacer _replacer;
};

}  // namespace game
