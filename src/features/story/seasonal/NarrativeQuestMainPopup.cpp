#include "features/pages/MainMapConfigVO.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/story/Narrative.h"
#include "features/story/popups/StoryPopup.h"
#include "features/story/seasonal/NarrativeQuestElement.h"
#include "features/story/seasonal/NarrativeQuestManager.h"
#include "features/story/seasonal/NarrativeStoryBeatsBarElement.h"
#include "features/story/seasonal/SeasonalNarrativeTokenCounterElement.h"
#include "runtime/controls/Group.h"
#include "runtime/touch/Touch.h"
#include "services/bus/StoryNotifications.h"
#include "services/player/User.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr double SECONDS_BEFORE_A_TOUCH_COUNTS = 2, SECONDS_BEFORE_THE_CLAIM = 6;

// The main popup of the seasonal season: its progress, its last prize, and its three quests. Once the reader
// has finished the story, the popup gives the prize without a tap, and no longer offers ways to get tokens.
class NarrativeQuestMainPopup : public SeasonalPopup {
public:
    static constexpr rt::Name NAME = "NarrativeQuestMainPopup";
    static constexpr int MIN_REWARDS_AMOUNT = 6, MAX_REWARDS_AMOUNT = 8;
    NarrativeQuestMainPopup() : SeasonalPopup(NAME, "narrative_quest_main_menu") {}

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void wireButtons();
    void showFinalRewards();
    void showTheEnd();
    void showWhatPaysForTheRest();
    void pulse(rt::DisplayObject&);
    void beginCeremony();
    void claimFinalRewards();

    bool _prizeIsDue = false;
    NarrativeStoryBeatsBarElement* _bar = nullptr;
    rt::TextField *_title = nullptr, *_time = nullptr;
    rt::Container *_bibboContainer = nullptr, *_tokenCounterPlaceholder = nullptr;
    rt::Container *_storyBeatContainer = nullptr, *_finalRewardContainerSprite = nullptr;
    rt::Container* _quests = nullptr;
    rt::Group *_rewardContainer = nullptr, *_layoutGroup = nullptr;
    ContainerButton *_helpButton = nullptr, *_playButton = nullptr, *_narrativeButton = nullptr;
    ContainerButton* _exitButton = nullptr;
};

const PopupClasses::Entry ENTRY{NarrativeQuestMainPopup::NAME,
                                [](const PopupContext&) { return rt::make<NarrativeQuestMainPopup>(); }};

SeasonalNarrativeManager& manager() {
    return Singleton::seasonalNarrativeManager();
}

void NarrativeQuestMainPopup::bind(rt::Binder& b) {
    SeasonalPopup::bind(b);
    b.need("title", _title);
    b.need("time", _time);
    b.need("bibboContainer", _bibboContainer);
    b.need("tokenCounterPlaceholder", _tokenCounterPlaceholder);
    b.need("storyBeatContainer", _storyBeatContainer);
    b.need("finalRewardContainerSprite", _finalRewardContainerSprite);
    b.need("rewardContainer", _rewardContainer);
    b.need("quests", _quests);
    b.need("layoutGroup", _layoutGroup);
    b.need("helpButton", _helpButton);
    b.need("playButton", _playButton);
    b.need("narrativeButton", _narrativeButton);
    b.need("exitButton", _exitButton);
}

void NarrativeQuestMainPopup::init() {
    SeasonalPopup::init();
    _prizeIsDue = season().isFinished() && !manager().finalRewardsClaimed();
    _title->setText(localized(season().titleKey()));
    showOnlySkin(*_bibboContainer, "Bibbo_");
    countDownIn(*_time);
    wireButtons();
    showFinalRewards();
    season().isFinished() ? showTheEnd() : showWhatPaysForTheRest();
    _bar = &_storyBeatContainer->add<NarrativeStoryBeatsBarElement>(_season, [this] { beginCeremony(); });
    _bar->init();
}

void NarrativeQuestMainPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    SeasonalPopup::onDisplayPopUpTweenComplete(std::move(shown));
    _bar->updateBar();
}

void NarrativeQuestMainPopup::wireButtons() {
    tap(_exitButton, [this] { closePopUp(); });
    tap(_helpButton, [] { NamedPopups::display("NarrativeSeasonalFTUEPopup"); });
    tap(_playButton, [this] { closeThen(&askForTheNextLevel); });
    tap(_narrativeButton, [this] {
        closePopUp();
        bus().send(CHANGE_CURRENT_SCREEN, std::string(MainMapScreenTypes::NARRATIVE_SCREEN));
        bus().send(NARRATIVE_SEASON_SCREEN_CHANGE_TAB, "special");
        bus().send(NARRATIVE_SEASON_SCREEN_OPEN_SPECIAL);
    });
    _playButton->setVisible(!season().isFinished());
    _narrativeButton->setVisible(!season().isFinished());
    if (season().isFinished() || !manager().canContinueStory()) return;
    pulse(*_narrativeButton);
    playSound("hm_sfx_star_gameplay_03");
}

void NarrativeQuestMainPopup::showFinalRewards() {
    const Rewards rewards = season().finalRewards();
    const int count = int(rewards.size());
    const float width = _rewardContainer->width() / float(std::clamp(count, 4, MIN_REWARDS_AMOUNT));
    rt::Arrangement row = _rewardContainer->arrangement();
    row.padding.left = row.padding.right =
        count >= MIN_REWARDS_AMOUNT && count <= MAX_REWARDS_AMOUNT ? width : 0;
    _rewardContainer->setArrangement(row);
    for (const RewardDef& reward : rewards) {
        auto& element = _rewardContainer->add<RewardElement>(
            reward, RewardElement::Options{.layout = RewardElement::LEVEL_LAYOUT,
                                           .fixedAmount = reward.fixedAmount()});
        // A pack's amount reads "4 inside", which is too wide here.
        element.amount().setVisible(reward.amount >= 2 && !reward.isPack());
        element.scaleToWidth(width);
    }
}

void NarrativeQuestMainPopup::showTheEnd() {
    _quests->removeChildren();
    _quests->add<UIBuilderUIElement>(NAME, "narrative_the_end", UIBuilderUIElement::Scaling::ToParent);
}

void NarrativeQuestMainPopup::showWhatPaysForTheRest() {
    _tokenCounterPlaceholder->add<SeasonalNarrativeTokenCounterElement>(
        SeasonalNarrativeTokenCounterElement::Counts::Balance);
    manager().introduceQuests();
    const float third = _layoutGroup->width() / 3;
    for (const std::string_view difficulty : NarrativeQuestManager::DIFFICULTIES) {
        auto& card = _layoutGroup->add<NarrativeQuestElement>(difficulty);
        if (card.width() > third + 1) card.scaleToWidth(third);
    }
}

void NarrativeQuestMainPopup::pulse(rt::DisplayObject& part) {
    tween(part, 0.5).scale(part.scale() * 1.2f).ease(rt::ease::SineInOut).endless().yoyo();
}

void NarrativeQuestMainPopup::beginCeremony() {
    if (!_prizeIsDue) return;
    pulse(*_finalRewardContainerSprite);
    Singleton::particleEffects().confettiEffect(addParticleField());
    after(SECONDS_BEFORE_A_TOUCH_COUNTS, [this] { on(*this, rt::TAPPED, [this] { closePopUp(); }); });
    after(SECONDS_BEFORE_THE_CLAIM, [this] { closePopUp(); });
}

// If the popup is closed early, the prize is paid at once.
void NarrativeQuestMainPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (std::exchange(_prizeIsDue, false)) claimFinalRewards();
    SeasonalPopup::closePopUp(std::move(closed), std::move(motion));
}

void NarrativeQuestMainPopup::claimFinalRewards() {
    bus().send(NARRATIVE_SEASON_CLAIM);
    manager().awardSeasonFinalRewards(season());
    UnseenPrizes::show(SeasonalNarrativeManager::finalClaimOf(season()));
    bus().send(CHANGE_CURRENT_SCREEN, std::string(MainMapScreenTypes::DIORAMA_SCREEN));
}

}  // namespace
}  // namespace game
