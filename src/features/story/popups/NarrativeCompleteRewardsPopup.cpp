#include "features/story/popups/NarrativeCompleteRewardsPopup.h"

#include "features/rewards/Celebration.h"
#include "features/rewards/RewardElement.h"
#include "features/story/NarrativeManager.h"
#include "ui/screens/LayoutUtils.h"

namespace game {

void NarrativeCompleteRewardsPopup::bind(rt::Binder& b) {
    StoryPopup::bind(b);
    b.need("claimButton", _claimButton);
    b.need("rewardsLayout", _rewardsLayout);
    b.need("completeHeader", _completeHeader);
    b.need("youWillWinHeader", _youWillWinHeader);
    b.need("bodyText", _bodyText);
}

void NarrativeCompleteRewardsPopup::init() {
    StoryPopup::init();
    const auto elements = rt::make<rt::Container>();
    for (const RewardDef& reward : _rewards) elements->add<RewardElement>(reward, "narrative_reward_element");
    LayoutUtils::stairLayoutRewards(*_rewardsLayout, *elements, 0.75f);
    tap(_claimButton, [this] { closePopUp(); });
    _youWillWinHeader->setVisible(false);
    if (!_season) return;
    playLayoutTweens("complete");
    Celebration::begin(addParticleField());
}

void NarrativeCompleteRewardsPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (const SeasonRef season = std::exchange(_season, nullptr)) {
        setExitCallback(
            [granted = _manager->awardEpisodeRewards(*season), then = std::move(_claimed)]() mutable {
                Singleton::rewardGeneralSystem().showPopup(granted, {.onClose = std::move(then)});
            });
    }
    StoryPopup::closePopUp(std::move(closed), std::move(motion));
}

void NarrativeYouWillWinPopup::init() {
    NarrativeCompleteRewardsPopup::init();
    part<rt::TextField>(*_claimButton, "text").setText(localized("ok_button_label"));
    _bodyText->setText(localized("narrative_reward_teaser"));
    _completeHeader->setVisible(false);
    _youWillWinHeader->setVisible(true);
    playLayoutTweens("preview");
}

}  // namespace game
