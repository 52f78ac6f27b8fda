#include "features/story/model/NarrativeEpisode.h"

#include "data/StringUtil.h"
#include "features/rewards/Rewards.h"
#include "features/story/model/Chapters.h"

namespace game {

Rewards validatedStoryRewards(const rt::Value& written) {
    Rewards rewards;
    for (const rt::Value& entry : written.elements())
        if (!entry["name"].text().empty()) rewards.push_back(parseGSReward(entry));
    return Singleton::rewardGeneralSystem().validateRewardFromRewards(rewards, Rewarder::SRC_NARRATIVE);
}

const rt::FieldList& NarrativeEpisode::fields() {
    using Episode = NarrativeEpisode;
    static const rt::FieldList list{{"id", &Episode::id},
                                    {"enabled", &Episode::enabled},
                                    {"scenes", &Episode::scenes},
                                    {"rewards", &Episode::_rewards},
                                    {"smallRewards", &Episode::_smallRewards}};
    return list;
}

void NarrativeEpisode::setCurrentSceneId(int index) {
    _currentSceneId = Chapters::clamped(index, scenes);
}

NarrativeScene* NarrativeEpisode::currentScene() {
    return Chapters::at(scenes, _currentSceneId);
}

const NarrativeScene* NarrativeEpisode::currentScene() const {
    return Chapters::at(scenes, _currentSceneId);
}

bool NarrativeEpisode::isStarted() const {
    return Chapters::isStarted(scenes, _currentSceneId);
}

bool NarrativeEpisode::isComplete() const {
    return Chapters::isComplete(scenes, _currentSceneId);
}

double NarrativeEpisode::completePercent() const {
    return Chapters::completePercent(scenes, _currentSceneId);
}

void NarrativeEpisode::reset() {
    moveTo(0, 0);
}

void NarrativeEpisode::moveTo(int scene, int part) {
    setCurrentSceneId(scene);
    for (int index = 0; NarrativeScene & each : scenes) {
        const int place = index++;
        each.setCurrentPartId(place < _currentSceneId   ? int(each.parts.size())
                              : place > _currentSceneId ? 0
                                                        : part);
    }
}

NarrativePart::Text NarrativeEpisode::searchAndReturnFirstMatchByProperty(NarrativeScene::Property property,
                                                                          Search search) const {
    return Chapters::searchBackwards(scenes, _currentSceneId, property, search);
}

std::string NarrativeEpisode::titleKey() const {
    return rt::StringUtil::replace("episode_title_s%v0_ep%v1", seasonId, id);
}

}  // namespace game
