#include "services/worlds/EpisodeDef.h"

#include "services/GameConfig.h"

#include <limits>

namespace game {

int EpisodeDef::minLevel() const {
    return levelMap.empty() ? std::numeric_limits<int>::max() : levelMap.begin()->first;
}

int EpisodeDef::maxLevel() const {
    return levelMap.empty() ? std::numeric_limits<int>::min() : levelMap.rbegin()->first;
}

const rt::FieldList& EpisodeDef::fields() {
    static const rt::FieldList list{{"id", &EpisodeDef::id},
                                    {"title", &EpisodeDef::title},
                                    {"intro_vignette", &EpisodeDef::intro_vignette},
                                    {"outro_vignette", &EpisodeDef::outro_vignette},
                                    {"replacementEpisode", &EpisodeDef::replacementEpisode},
                                    {"levelMap", &EpisodeDef::levelMap},
                                    {"levelFiles", &EpisodeDef::levelFiles},
                                    {"collections", &EpisodeDef::collections}};
    return list;
}

const rt::FieldList& EpisodesConfigVO::fields() {
    static const rt::FieldList list{{"ab", &EpisodesConfigVO::ab}, {"episodes", &EpisodesConfigVO::episodes}};
    return list;
}

void EpisodesConfigVO::afterRead(const rt::Value& document) {
    for (const auto& [key, episode] : document["episodes"].members()) keys.push_back(rt::Value(key).toInt());
}

const EpisodeDef* EpisodesConfigVO::find(int episode) const {
    const auto found = episodes.find(episode);
    return found == episodes.end() ? nullptr : &found->second;
}

void EpisodesConfigVO::addNewEpDef(int episode) {
    EpisodeDef world{.id = episode, .title = EpisodeDef::fileOf(episode)};
    world.levelFiles["0"] = EpisodeDef::fileOf(episode);
    for (int level = (episode - 1) * LEVELS_PER_EPISODE + 1; level <= episode * LEVELS_PER_EPISODE; ++level)
        world.levelMap[level] = level;
    if (episode < GameConfig::MAX_EPISODE_VIGNETTE) {
        world.intro_vignette = "v_world" + std::to_string(episode) + "_intro";
        world.outro_vignette = "v_world" + std::to_string(episode) + "_res";
    }
    if (episodes.insert_or_assign(episode, std::move(world)).second) keys.push_back(episode);
}

void EpisodesConfigVO::completeUpTo(int lastEpisode) {
    for (int episode = 1; episode <= lastEpisode; ++episode)
        if (!episodes.contains(episode)) addNewEpDef(episode);
}

}  // namespace game
