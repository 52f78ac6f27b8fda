#pragma once
#include "features/rewards/RewardDef.h"
#include "features/story/model/NarrativeScene.h"

namespace game {

// The prizes of a configured list that this player would get now.
Rewards validatedStoryRewards(const rt::Value& written);

class NarrativeEpisode {
public:
    int id = 0;
    bool enabled = false;  // released
    std::vector<NarrativeScene> scenes;
    int seasonId = 0, lastEpisodeClaimed = 0;  // copied from the season

    int currentSceneId() const { return _currentSceneId; }
    void setCurrentSceneId(int index);
    NarrativeScene* currentScene();
    const NarrativeScene* currentScene() const;

    bool isStarted() const;
    bool isComplete() const;
    double completePercent() const;
    void reset();
    void moveTo(int scene, int part);  // marks everything before that place as read, and the rest as unread
    NarrativePart::Text searchAndReturnFirstMatchByProperty(NarrativeScene::Property,
                                                            Search = Search::FromTheReader) const;

    bool wasEverClaimed() const { return lastEpisodeClaimed > id; }
    Rewards rewards() const { return validatedStoryRewards(wasEverClaimed() ? _smallRewards : _rewards); }
    std::string titleKey() const;

    static const rt::FieldList& fields();

private:
    rt::Value _rewards, _smallRewards;
    int _currentSceneId = 0;
};

}  // namespace game
