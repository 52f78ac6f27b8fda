#include "services/worlds/LevelDictionary.h"

#include "board/definitions/LevelConverter.h"
#include "board/definitions/LevelDataConverter.h"
#include "data/Log.h"
#include "data/StringUtil.h"
#include "data/formats/Amf3.h"
#include "data/formats/Compression.h"
#include "data/formats/Json.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/AssetSources.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/config/GameConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/worlds/UserUtil.h"

#include <charconv>

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Levels");
constexpr int FIRST_IMPORTED_LEVEL = 10000;

// Returns 7 for "episode_7", and 0 for files that are not a world's, such as those of live events.
int getEpisodeNumber(std::string_view file) {
    const auto parts = rt::StringUtil::split(file, '_');
    if (parts.size() != 2 || !parts[0].ends_with("episode")) return 0;
    std::uint16_t number = 0;
    std::from_chars(parts[1].data(), parts[1].data() + parts[1].size(), number);
    return number;
}

Value fakeEpisode(int episode) {
    Value table;
    for (int id = (episode - 1) * LEVELS_PER_EPISODE + 1; id <= episode * LEVELS_PER_EPISODE; ++id)
        table.set({std::to_string(id), "numericId"}, id);
    return table;
}

Value readLevelFile(const std::string& file) {
    if (const std::string* loaded = Singleton::assetManager().getByteArray(file))
        return rt::readAmf3(*loaded, file);
    const std::string path = "levels/" + file + ".zobj";
    if (const auto packed = readSource(findContent(path).value_or(path)))
        return rt::readAmf3(rt::uncompress(*packed, path), path);
    const int episode = getEpisodeNumber(file);
    if (episode > BootstrapConfig::getGameConfig()->maxEmbeddedEpisode) return fakeEpisode(episode);
    throw rt::LoadError(
        "Level file doesn't exist in the asset manager. Bad file name or file wasn't loaded yet: " + file);
}

void checkSize(const LevelDef& level) {
    if (level.width < 0 || level.width > GameConfig::MAX_BOARD_WIDTH || level.height < 0 ||
        level.height > GameConfig::MAX_BOARD_HEIGHT)
        throw rt::LoadError(rt::StringUtil::replace("no board is %v0 by %v1", level.width, level.height));
}

EpisodesConfigVO readEpisodes() {
    BootstrapConfig& config = Singleton::bootstrapConfig();
    constexpr rt::Name DOCUMENT = ConfigsNames::EPISODES_CONFIG;
    try {
        return rt::readRecord<EpisodesConfigVO>(config.deriveFrom(DOCUMENT, config.stored(DOCUMENT)));
    } catch (const rt::LoadError& error) {
        LOG.error("%s: %s; every world follows the rule", DOCUMENT.text(), error.what());
        return {};
    }
}

}  // namespace

LevelDictionary& BootstrapConfig::getLevelDictionary() {
    return Singleton::servicesManager().getService<LevelDictionary>();
}

Config<EpisodesConfigVO> BootstrapConfig::getEpisodeConfig() {
    return getLevelDictionary().getEpisodeConfig();
}

LevelDef* LevelDictionary::find(int levelId) {
    const auto found = _levels.find(levelId);
    return found == _levels.end() ? nullptr : &found->second;
}

LevelDef* LevelDictionary::load(int levelId) {
    if (LevelDef* level = find(levelId)) return level;
    loadLevelFilesToLevelDict(getLevelFiles(UserUtil::getEpisodeNum(levelId)));
    return find(levelId);
}

Config<EpisodesConfigVO> LevelDictionary::getEpisodeConfig() {
    const int lastEpisode = Singleton::gameConfig().maxEpisodes();
    const bool isStale = Singleton::deltaHandlerManager().isUpdateNeeded(ConfigsNames::EPISODES_CONFIG);
    if (_episodes && !isStale && _episodesCompletedUpTo >= lastEpisode) return _episodes;

    auto episodes = std::make_shared<EpisodesConfigVO>(readEpisodes());
    episodes->completeUpTo(lastEpisode);
    _episodesCompletedUpTo = lastEpisode;
    return _episodes = episodes;
}

std::vector<std::string> LevelDictionary::getLevelFiles(int episode) {
    const EpisodeDef* world = getEpisodeConfig()->find(episode);
    if (!world) return {};
    if (!world->replacementEpisode.empty()) return {world->replacementEpisode};
    std::vector<std::string> files;
    for (const auto& [index, file] : world->levelFiles) files.push_back(file);
    return files;
}

bool LevelDictionary::loadLevelFilesToLevelDict(const std::vector<std::string>& files) {
    bool allLoaded = true;
    for (const std::string& file : files) allLoaded &= loadLevelFileToLevelDict(file);
    return allLoaded;
}

bool LevelDictionary::loadLevelFileToLevelDict(const std::string& file) {
    if (_isEdited && _loadedFiles.contains(file)) return true;
    if (!_replacer) _replacer.emplace();
    if (!Singleton::deltaHandlerManager().isUpdateNeeded(file)) return true;
    if (!deriveTable(file)) return false;
    _loadedFiles.insert(file);

    std::vector<std::string> sources = _replacer->getEpisodesToLoad({file});
    std::erase(sources, file);
    bool hasAllSources = true;
    for (const std::string& source : sources) hasAllSources &= deriveTable(source);

    BootstrapConfig& config = Singleton::bootstrapConfig();
    const Value table = config.getConfigDataByName(file);
    for (const auto& [id, ownRecord] : table.members())
        if (LevelDef* level = add(id, recordOf(id, file), file)) LevelDataConverter::convert(*level);

    for (const std::string& source : sources) config.forget(source);
    if (!hasAllSources) Singleton::deltaHandlerManager().resetIndividualConfigTimes(file);
    return true;
}

bool LevelDictionary::deriveTable(const std::string& file) {
    try {
        Singleton::bootstrapConfig().deriveFrom(file, readLevelFile(file));
        return true;
    } catch (const rt::LoadError& error) {
        LOG.error("%s", error.what());
        Singleton::crashUploader().uploadErrorCustomText(error.what());
        return false;
    }
}

// If the replacement of a level is not available, the level itself is used.
Value LevelDictionary::recordOf(const std::string& levelId, const std::string& file) const {
    const BootstrapConfig& config = Singleton::bootstrapConfig();
    const std::string source = _replacer->getEpisodeOfLevel(levelId, file);
    const Value record = _replacer->getLevelData(levelId, config.getConfigDataByName(source));
    if (!record.isAbsent()) return record;
    LOG.warn("%s lacks the replacement of level %s", source.c_str(), levelId.c_str());
    return config.getConfigDataByName(file)[levelId];
}

LevelDef* LevelDictionary::add(const std::string& levelId, const Value& record, const std::string& origin) {
    const int id = Value(levelId).toInt();
    // Skips members that are not levels, such as "ab": the player's groups in the backend's A/B tests.
    if (std::to_string(id) != levelId) return nullptr;
    try {
        auto level = rt::readRecord<LevelDef>(record);
        checkSize(level);
        return &(_levels[id] = std::move(level));
    } catch (const rt::LoadError& error) {
        LOG.error("%s, level %d: %s", origin.c_str(), id, error.what());
        return nullptr;
    }
}

LevelDef& LevelDictionary::put(LevelDef level) {
    markEdited();
    const int id = level.numericId;
    return _levels[id] = std::move(level);
}

void LevelDictionary::erase(int levelId) {
    markEdited();
    _levels.erase(levelId);
}

std::optional<std::string_view> LevelDictionary::setLevelDictionary(std::string_view json, Import import) {
    const std::string origin = "Imported levels";
    const Value document = rt::parseJson(json, origin);
    if (import == Import::Replace) _levels.clear();

    bool allSupported = true;
    if (const Value& foreign = document["data"]["level"]; foreign.isArray()) {
        for (int id = FIRST_IMPORTED_LEVEL; const Value& level : foreign.elements()) {
            const auto record = LevelConverter::QZConvert(level, id);
            allSupported &= record && add(std::to_string(id), *record, origin);
            ++id;
        }
    } else {
        for (const auto& [id, record] : document.members())
            allSupported &= add(id, record, origin) != nullptr;
    }
    if (allSupported) return std::nullopt;
    return "Some levels are not supported";
}

}  // namespace game
