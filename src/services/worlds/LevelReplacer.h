#pragma once
#include "data/Record.h"

#include <functional>

namespace game {

struct LevelReplacementConfigVO {
    bool enabled = false;
    rt::OrderedMap<int> levelsToReplace;  // level id -> the level whose board is played instead

    bool isEnable(int currentLevelId) const;  // always true beyond the packaged levels
    static const rt::FieldList& fields();
};

struct LevelReplacerObject {
    int originalLevel = 0;
    std::string originalEpisode;  // the name of its level file
    int levelReplacement = 0;
    std::string episodeReplacement;
};

// Replaces the boards of some levels by those of others. Their places on the map stay the same.
class LevelReplacer {
public:
    LevelReplacer();  // uses the current "LevelReplacementConfig"
    LevelReplacer(LevelReplacementConfigVO, const std::function<int(int level)>& episodeOf);

    // Returns the given level files, followed by those that contain their replacement levels.
    std::vector<std::string> getEpisodesToLoad(const std::vector<std::string>& files);
    std::vector<std::string> getReplacementEpisodesLoaded();  // files that were added since the last call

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
