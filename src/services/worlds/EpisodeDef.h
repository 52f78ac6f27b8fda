#pragma once
#include "data/Record.h"

#include <map>

namespace game {

inline constexpr int LEVELS_PER_EPISODE = 20;

// A world of the map.
struct EpisodeDef {
    int id = 0;
    std::string title;  // a text key
    std::string intro_vignette;
    std::string outro_vignette;
    std::string replacementEpisode;  // if set, the only level file of this world
    std::map<int, int> levelMap;     // position on the map -> the level played there
    rt::OrderedMap<std::string> levelFiles;
    std::vector<rt::Value> collections;

    int minLevel() const;  // positions on the map
    int maxLevel() const;

    static int episodeOf(int level) { return level < 1 ? 1 : (level - 1) / LEVELS_PER_EPISODE + 1; }
    static std::string fileOf(int episode) { return "episode_" + std::to_string(episode); }
    static const rt::FieldList& fields();
};

// "EpisodesConfig" lists only unusual worlds; the others are generated when they are needed.
struct EpisodesConfigVO {
    rt::Value ab;
    std::map<int, EpisodeDef> episodes;
    std::vector<int> keys;  // in the order in which the worlds were added

    const EpisodeDef* find(int episode) const;
    void addNewEpDef(int episode);
    void completeUpTo(int lastEpisode);

    static const rt::FieldList& fields();
    void afterRead(const rt::Value& document);
};

}  // namespace game
