#pragma once
#include "features/story/popups/StoryPopup.h"

namespace game {

class NarrativeManager;

// The prize of the episode that has just ended. However the popup is closed, the prize is paid and the story
// continues.
class NarrativeCompleteRewardsPopup : public StoryPopup {
public:
    static constexpr rt::Name NAME = "NarrativeCompleteRewardsPopup";
    NarrativeCompleteRewardsPopup(SeasonRef season, NarrativeManager& manager, rt::Action claimed = nullptr)
        : NarrativeCompleteRewardsPopup(NAME, *season->currentEpisode()) {
        _season = std::move(season);
        _manager = &manager;
        _claimed = std::move(claimed);
    }

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

protected:
    NarrativeCompleteRewardsPopup(rt::Name name, const NarrativeEpisode& episode)
        : StoryPopup(name, "narrative_complete_rewards", BackKey::Closes), _rewards(episode.rewards()) {}

    void init() override;

    ContainerButton* _claimButton = nullptr;
    rt::DisplayObject *_completeHeader = nullptr, *_youWillWinHeader = nullptr;
    rt::TextField* _bodyText = nullptr;

private:
    void bind(rt::Binder&) override;

    Rewards _rewards;
    SeasonRef _season;  // null if the popup only shows a prize
    NarrativeManager* _manager = nullptr;
    rt::Action _claimed;  // runs after the prize's own popups
    rt::Container* _rewardsLayout = nullptr;
};

// Shows the contents of the chest before the player wins it.
class NarrativeYouWillWinPopup : public NarrativeCompleteRewardsPopup {
public:
    static constexpr rt::Name NAME = "NarrativeYouWillWinPopup";
    explicit NarrativeYouWillWinPopup(const NarrativeEpisode& episode)
        : NarrativeCompleteRewardsPopup(NAME, episode) {}

private:
    void init() override;
};

}  // namespace game
