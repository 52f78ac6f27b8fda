// Every level that the game can start, by its id.
//
// Levels ship as one file for each world. A file is derived like any document, so the backend's delta of that
// name and the player's modifier change levels too; it is read again only after one of those has changed.
// Worlds beyond the packaged ones start as twenty bare ids, which the backend or the level replacer fills.
// A level that cannot be read is named in the log and left out; the others of its world still play.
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

    // Null until its file is loaded. The address stays the same until an import replaces the dictionary.
    LevelDef* find(int levelId);
    LevelDef* load(int levelId);  // also loads its world, if the home screen has not yet
    const std::map<int, LevelDef>& levels() const { return _levels; }

    Config<EpisodesConfigVO> getEpisodeConfig();  // lists at least GameConfig's maxEpisodes
    std::vector<std::string> getLevelFiles(int episode);

    // From the asset manager, or else the package. False when a file is missing or damaged; the next call
    // tries again.
    bool loadLevelFilesToLevelDict(const std::vector<std::string>& files);
    bool loadLevelFileToLevelDict(const std::string& file);

    // A developer's import: JSON of level id -> level record, or in the form that LevelConverter reads.
    // Returns a message for the developer, or nothing. Text that is not JSON throws a LoadError.
    enum class Import { Replace, Add };
    std::optional<std::string_view> setLevelDictionary(std::string_view json, Import = Import::Replace);

    // For the editor. Once levels have been edited, no file that was loaded is ever loaded over them.
    void markEdited() { _isEdited = true; }
    LevelDef& put(LevelDef);  // under its number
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
