// Every level that the game can start, by its id.
//
// Levels are shipped as one file for each world. Like the configuration, these files can be changed by the
// backend's deltas and by ConfigsModifier. A file is read again only after one of these has changed. A
// world that is not in the package starts with twenty empty levels, which a delta or the level replacer
// fills. If a level cannot be read, it is logged and left out; the other levels of its world still work.
#pragma once
#include "board/definitions/LevelDef.h"
#include "services/config/BootstrapConfig.h"
#include "services/worlds/EpisodeDef.h"
#include "services/worlds/LevelReplacer.h"

#include <set>

namespace game {

class LevelDictionary : public IService {
public:
    static constexpr rt::Name NAME = "LevelDictionary";

    // Null until the level's file is loaded. The address stays valid until the level is removed.
    LevelDef* find(int levelId);
    LevelDef* load(int levelId);  // also loads the level's world, if necessary
    const std::map<int, LevelDef>& levels() const { return _levels; }

    Config<EpisodesConfigVO> getEpisodeConfig();  // has at least the worlds 1 to GameConfig::maxEpisodes()
    std::vector<std::string> getLevelFiles(int episode);

    // Reads files from the asset manager, or else from the package. Returns false if a file is missing or
    // damaged; the next call tries again.
    bool loadLevelFilesToLevelDict(const std::vector<std::string>& files);
    bool loadLevelFileToLevelDict(const std::string& file);

    // For a developer's import: JSON with level ids and records, or in the form that LevelConverter reads.
    // Returns a message for the developer, or nothing. If the text is not JSON, it throws a LoadError.
    enum class Import { Replace, Add };
    std::optional<std::string_view> setLevelDictionary(std::string_view json, Import = Import::Replace);

    // For the editor. After an edit, loaded files are not read again, so the edited levels stay.
    void markEdited() { _isEdited = true; }
    LevelDef& put(LevelDef);  // stores the level under its own number
    void erase(int levelId);

private:
    bool deriveTable(const std::string& file);
    rt::Value recordOf(const std::string& levelId, const std::string& file) const;
    LevelDef* add(const std::string& levelId, const rt::Value& record, const std::string& origin);

    std::map<int, LevelDef> _levels;
    std::set<std::string> _loadedFiles;
    bool _isEdited = false;
    std::optional<LevelReplacer> _replacer;
    Config<EpisodesConfigVO> _episodes;
    int _episodesCompletedUpTo = 0;
};

}  // namespace game
