#include "features/story/model/NarrativeSeason.h"

#include "data/ObjectUtil.h"
#include "data/StringUtil.h"
#include "features/story/model/Chapters.h"
#include "features/story/model/NarrativeConfigVO.h"
#include "services/analytics/Logging.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/DLCManager.h"
#include "services/device/PlatformUtil.h"

#include <limits>

namespace game {
namespace {

using rt::StringUtil::replace;

constexpr int THE_END = std::numeric_limits<int>::max();

void forEachPart(const NarrativeSeason& season, const auto& visit) {
    for (const NarrativeEpisode& episode : season.episodes)
        for (const NarrativeScene& scene : episode.scenes)
            for (const NarrativePart& part : scene.parts) visit(part);
}

}  // namespace

void logStoryReset(std::string_view what, int value) {
    if (!NarrativeSettings::get().kibanaResetLog) return;
    std::string line = replace("%v0 = %v1 || ", what, value);
    for (int depth = 2; const auto caller = rt::ObjectUtil::getCallee(depth); ++depth)
        line.append(*caller).append(" ");
    Logging::logToKibana({line});
}

const rt::FieldList& NarrativeSeason::fields() {
    using Season = NarrativeSeason;
    static const rt::FieldList list{{"id", &Season::id},
                                    {"enabled", &Season::_released},
                                    {"startTime", &Season::startTime},
                                    {"endTime", &Season::endTime},
                                    {"episodes", &Season::episodes}};
    return list;
}

void NarrativeSeason::afterRead(const rt::Value& document) {
    _document = document;
    for (NarrativeEpisode& episode : episodes) episode.seasonId = id;
}

bool NarrativeSeason::enabled() const {
    if (_released && !_assetsConfirmed) _assetsConfirmed = hasDownloadedAssets();
    return _released && _assetsConfirmed;
}

bool NarrativeSeason::hasDownloadedAssets() const {
    return Singleton::dlcManager().isNarrativeDownloaded(_document);
}

bool NarrativeSeason::isPlayable() const {
    const auto isWhole = [](const NarrativeEpisode& episode) {
        const auto isEmpty = [](const NarrativeScene& scene) { return scene.parts.empty(); };
        return !episode.scenes.empty() && std::ranges::none_of(episode.scenes, isEmpty);
    };
    return !episodes.empty() && std::ranges::all_of(episodes, isWhole);
}

// ---- the reader's place ----

void NarrativeSeason::setCurrentEpisodeId(int index) {
    index = std::min(index, int(episodes.size()) - 1);
    if (index <= 0) logStoryReset("currentEpisodeId", index);
    _currentEpisodeId = std::max(index, 0);
}

NarrativeEpisode* NarrativeSeason::currentEpisode() {
    return Chapters::at(episodes, _currentEpisodeId);
}

const NarrativeEpisode* NarrativeSeason::currentEpisode() const {
    return Chapters::at(episodes, _currentEpisodeId);
}

const NarrativeEpisode* NarrativeSeason::episodeToCome() const {
    const NarrativeEpisode* next = Chapters::at(episodes, _currentEpisodeId + 1);
    return next && currentEpisode()->isComplete() ? next : currentEpisode();
}

StoryPosition NarrativeSeason::position() const {
    const NarrativeEpisode* episode = currentEpisode();
    const NarrativeScene* scene = episode ? episode->currentScene() : nullptr;
    return {_currentEpisodeId, episode ? episode->currentSceneId() : 0, scene ? scene->currentPartId() : 0};
}

void NarrativeSeason::moveTo(StoryPosition place) {
    _currentEpisodeId = Chapters::clamped(place.episode, episodes);
    for (int index = 0; NarrativeEpisode & episode : episodes) {
        if (index < _currentEpisodeId) episode.moveTo(THE_END, THE_END);
        if (index == _currentEpisodeId) episode.moveTo(place.scene, place.part);
        if (index++ > _currentEpisodeId) episode.reset();
    }
}

void NarrativeSeason::reset() {
    setCurrentEpisodeId(0);
    moveTo({});
    rewardsClaimed = false;
}

bool NarrativeSeason::isStarted() const {
    return Chapters::isStarted(episodes, _currentEpisodeId);
}

bool NarrativeSeason::isComplete() const {
    return Chapters::isComplete(episodes, _currentEpisodeId);
}

bool NarrativeSeason::isFinished() const {
    return isComplete() && (episodes.empty() || episodes.back().wasEverClaimed());
}

double NarrativeSeason::completePercent() const {
    return Chapters::completePercent(episodes, _currentEpisodeId);
}

NarrativePart::Text NarrativeSeason::searchAndReturnFirstMatchByProperty(NarrativeScene::Property property,
                                                                         Search search) const {
    return Chapters::searchBackwards(episodes, _currentEpisodeId, property, search);
}

void NarrativeSeason::setLastEpisodeClaimed(int claimed) {
    _lastEpisodeClaimed = claimed;
    for (NarrativeEpisode& episode : episodes) episode.lastEpisodeClaimed = claimed;
}

// ---- names ----

std::string NarrativeSeason::titleKey() const {
    return replace("season_title_%v0", id);
}

std::string NarrativeSeason::descriptionKey() const {
    return replace("season_description_%v0", id);
}

std::string NarrativeSeason::imageKey() const {
    return replace("narrativeCoverSeason%v0", id);
}

int NarrativeSeason::getCtaTotalCost() const {
    int total = 0;
    forEachPart(*this, [&](const NarrativePart& part) { total += part.ctaCost; });
    return total;
}

std::vector<std::string> NarrativeSeason::getAssetsToLoad() const {
    std::vector<std::string> names;
    forEachPart(*this, [&](const NarrativePart& part) {
        for (const NarrativePart::Text* name :
             {&part.background, &part.leftCharacterHead, &part.rightCharacterBody, &part.leftCharacterBody,
              &part.rightCharacterHead})
            if (*name && !(*name)->empty() && std::ranges::find(names, **name) == names.end())
                names.push_back(**name);
    });
    names.push_back(DLCManager::callToActionAtlas(id));
    return names;
}

TrackedSeason NarrativeSeason::tracked() const {
    const auto [episodeIndex, sceneIndex, partIndex] = position();
    TrackedSeason told{.id = std::to_string(id),
                       .episode = std::size_t(episodeIndex),
                       .scene = std::size_t(sceneIndex),
                       .part = std::size_t(partIndex),
                       .startTime = startedAt,
                       .completePercent = completePercent(),
                       .timesCompleted = _timesCompleted};
    const auto addTo = [](auto& chapters, int chapterId) -> auto& {
        return chapters.emplace_back(TrackedSeason::Chapter{std::to_string(chapterId)}).inside;
    };
    for (const NarrativeEpisode& episode : episodes) {
        auto& scenes = addTo(told.episodes, episode.id);
        for (const NarrativeScene& scene : episode.scenes) {
            auto& parts = addTo(scenes, scene.id);
            for (const NarrativePart& part : scene.parts) addTo(parts, part.id);
        }
    }
    return told;
}

// ---- seasonal ----

const rt::FieldList& SeasonalNarrative::fields() {
    using Season = SeasonalNarrative;
    static const rt::FieldList list{NarrativeSeason::fields(),
                                    {{"prefix", &Season::prefix},
                                     {"skin", &Season::skin},
                                     {"title", &Season::title},
                                     {"desc", &Season::desc},
                                     {"cover", &Season::cover},
                                     {"finalRewards", &Season::_finalRewards}}};
    return list;
}

std::string SeasonalNarrative::tokenNameId() const {
    return "seasonal_token_" + prefix;
}

bool SeasonalNarrative::hasDownloadedAssets() const {
    return !PlatformUtil::isAndroid() ||
           Singleton::dlcManager().isSeasonalNarrativeDownloaded(document(), skin);
}

}  // namespace game
