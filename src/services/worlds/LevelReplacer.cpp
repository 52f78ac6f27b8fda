#include "services/worlds/LevelReplacer.h"

#include "services/Singleton.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/GameConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/EpisodeDef.h"
#include "services/worlds/UserUtil.h"

#include <algorithm>

namespace game {

static bool addIfNew(std::vector<std::string>& files, const std::string& file) {
    if (std::ranges::find(files, file) != files.end()) return false;
    files.push_back(file);
    return true;
}

// Also works if the level's world is not released yet, because it may be released later in this run.
static int worldOf(int level) {
    return Singleton::user().hasLevel(level) ? UserUtil::getEpisodeNum(level) : EpisodeDef::episodeOf(level);
}

const rt::FieldList& LevelReplacementConfigVO::fields() {
    static const rt::FieldList list{{"enabled", &LevelReplacementConfigVO::enabled},
                                    {"levelsToReplace", &LevelReplacementConfigVO::levelsToReplace}};
    return list;
}

bool LevelReplacementConfigVO::isEnable(int currentLevelId) const {
    return enabled ||
           EpisodeDef::episodeOf(currentLevelId) > BootstrapConfig::getGameConfig()->maxEmbeddedEpisode;
}

LevelReplacer::LevelReplacer()
    : LevelReplacer(
          *BootstrapConfig::getConfig<LevelReplacementConfigVO>(ConfigsNames::LEVEL_REPLACEMENT_CONFIG),
          worldOf) {}

LevelReplacer::LevelReplacer(LevelReplacementConfigVO config, const std::function<int(int)>& episodeOf)
    : _config(std::move(config)) {
    for (const auto& [key, replacement] : _config.levelsToReplace) {
        const int original = rt::Value(key).toInt();
        _replacements[key] = {original, EpisodeDef::fileOf(episodeOf(original)), replacement,
                              EpisodeDef::fileOf(episodeOf(replacement))};
    }
}

std::vector<std::string> LevelReplacer::getEpisodesToLoad(const std::vector<std::string>& files) {
    std::vector<std::string> needed = files;
    if (!isOn()) return needed;
    for (const std::string& file : files)
        for (const auto& [id, replacement] : _replacements)
            if (replacement.originalEpisode == file && addIfNew(needed, replacement.episodeReplacement))
                addIfNew(_addedFiles, replacement.episodeReplacement);
    return needed;
}

std::vector<std::string> LevelReplacer::getReplacementEpisodesLoaded() {
    return std::exchange(_addedFiles, {});
}

std::string LevelReplacer::getEpisodeOfLevel(std::string_view levelId, std::string_view file) const {
    const LevelReplacerObject* replacement = replacementOf(levelId);
    return replacement ? replacement->episodeReplacement : std::string(file);
}

rt::Value LevelReplacer::getLevelData(std::string_view levelId, const rt::Value& levels) const {
    const LevelReplacerObject* replacement = replacementOf(levelId);
    if (!replacement) return levels[levelId];
    const std::string sourceId = std::to_string(replacement->levelReplacement);
    rt::Value record = levels[sourceId];
    if (record.isObject()) record.set("numericId", replacement->originalLevel).set("copiedFrom", sourceId);
    return record;
}

bool LevelReplacer::isOn() const {
    return !_replacements.empty() && _config.isEnable(Singleton::user().currentLevelId());
}

const LevelReplacerObject* LevelReplacer::replacementOf(std::string_view levelId) const {
    return isOn() ? _replacements.find(levelId) : nullptr;
}

}  // namespace game
