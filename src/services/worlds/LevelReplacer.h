#pragma once
#include "data/Record.h"

#include <functional>

namespace game {

struct LevelReplacementConfigVO {
    bool enabled = false;
    rt::OrderedMap<int> levelsToReplace;  // level id -> the level whose content it takes

    bool isEnable(int currentLevelId) const;  // always, once the player is beyond the packaged levels
    static const rt::FieldList& fields();
};

struct LevelReplacerObject {
    int originalLevel = 0;
    std::string originalEpisode;  // the name of its level file
    int levelReplacement = 0;
    std::string episodeReplacement;
};

// Lets the player meet one level at its place on the map but play the board of another.
class LevelReplacer {
public:
    LevelReplacer();  // by "LevelReplacementConfig" as it is now
    LevelReplacer(LevelReplacementConfigVO, const std::function<int(int level)>& episodeOf);

    // The given level files, followed by those that their replaced levels come from.
    std::vector<std::string> getEpisodesToLoad(const std::vector<std::string>& files);
    std::vector<std::string> getReplacementEpisodesLoaded();  // those added since the last call

    std::string getEpisodeOfLevel(std::string_view levelId, std::string_view file) const;
    rt::Value getLevelData(std::string_view levelId, const rt::Value& levelsOfThatEpisode) const;

private:
    bool isOn() const;
    const LevelReplacerObject* replacementOf(std::string_view levelId) const;

    LevelReplacementConfigVO _config;
    rt::OrderedMap<LevelReplacerObject> _replacements;
    std::vector<std::string> _addedFiles;
};

}  // namespace game
