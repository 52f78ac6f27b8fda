#include "features/events/endless/EocHomePopups.h"

#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/views/LeaderboardHudElement.h"
#include "features/events/endless/EocFlowManager.h"
#include "features/events/endless/EocRankPopups.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/UnseenPrizes.h"
#include "runtime/display/Image.h"
#include "runtime/navigation/PopupLayer.h"
#include "runtime/text/TextField.h"
#include "services/config/ConfigsNames.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/texts/TextManager.h"
#include "ui/ContainerButton.h"
#include "ui/ProgressBar.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;

const PopupClasses::Entry INTRO{EocIntroPopup::NAME, EventPopup::named<EocIntroPopup>};
const PopupClasses::Entry HUD{EOCHudPopup::NAME, EventPopup::named<EOCHudPopup>};

EocFlowManager& flowOf(const EventDef& event) {
    return Singleton::eventManager().eocEventLevelFlowManager(event);
}

void noteProgressAsShown(const EventDef& event) {
    Progress::edit(event.id,
                   [](Progress& progress) { progress.previousProgress = progress.currentProgress; });
}

void leaveFlow(const EventDef& event) {
    flowOf(event).exitFlow();
    EocFlowManager::backToMap();
}

void fitInto(const rt::Rect& box, rt::DisplayObject& content) {
    content.alignPivot();
    content.setScale(std::min(box.width / content.width(), box.height / content.height()));
    content.setPosition(box.center());
}

}  // namespace

GoalArt::GoalArt(const EventDef& event) {
    const rt::Value& quest = event.getQuestObject();
    const rt::Value art =
        BootstrapConfig::getConfig(ConfigsNames::GOAL_VISUAL_CONFIG)[quest["quest_type"].text()];
    if (!art.isObject()) return;
    TextManager& texts = Singleton::textManager();
    const bool isAFruit = quest["quest_type"] == "Drink Collection";
    const std::string fruit = isAFruit ? texts.getText(art["goalText"][quest["target"].text()].text()) : "";
    icon = art["goalIcon"].toString().append(isAFruit ? quest["target"].text() : "");
    introLine = texts.getText(art["introDescription"].text(), fruit);
    preLevelLine = texts.getText(art["preDescription"].text(), fruit);
}

void GoalArt::showIcon(rt::Image* image) const {
    if (image && !icon.empty()) RewardElement::showIcon(*image, icon);
}

// ---- the party ----

void EocIntroPopup::build() {
    EventIntroPopup::build();
    flowOf(_event).startFlow();
}

void EocIntroPopup::bind(rt::Binder& b) {
    EventIntroPopup::bind(b);
    b.need("buttonLeaderboard", _buttonLeaderboard);
    b.need("goalText", _goalText);
    b.need("goalIcon", _goalIcon);
    b.maybe("scoreText", _scoreText);
}

void EocIntroPopup::init() {
    noteProgressAsShown(_event);
    EventIntroPopup::init();
    _backKey = BackKey::Ignored;
    const GoalArt goal(_event);
    goal.showIcon(_goalIcon);
    _goalText->setText(goal.introLine);
    if (_scoreText) _scoreText->setText(rt::numberToText(_event.progress().collectionScore));
    _buttonLeaderboard->setVisible(_event.leaderboard.has_value());
    tap(_buttonLeaderboard,
        [this] { hasExpired() ? onExit() : rt::make<EoCLeaderBoardPopup>(_event)->displayPopUp(); });
}

void EocIntroPopup::onPlay() {
    if (hasExpired()) return onExit();
    const rt::Ref<EocIntroPopup> self(this);
    closePopUp();
    flowOf(_event).showPlayPopup();
}

void EocIntroPopup::onExit() {
    if (isClosing()) return;
    const rt::Ref<EocIntroPopup> self(this);
    closePopUp();
    leaveFlow(_event);
}

// ---- the cup ----

void EOCHudPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("hudContainer", _hudContainer);
    b.need("levelNodeText", _levelNodeText);
    b.need("node", _node);
    b.need("closeButton", _closeButton);
    b.need("helpButton", _helpButton);
    b.need("rewardsButton", _rewardsButton);
    b.need("dailyChallengeIcon", _dailyChallengeIcon);
    b.need("progressBarContainer", _progressBarContainer);
    b.need("dailyPrize", _dailyPrize);
    b.need("dailyTimer", _dailyTimer);
    b.need("dailyTimerContainer", _dailyTimerContainer);
    b.need("claimDailyButton", _claimDailyButton);
    b.need("borderBackground", _borderBackground);
    b.need("toolTipOrlo", _toolTipOrlo);
}

void EOCHudPopup::init() {
    noteProgressAsShown(_event);
    EventPopup::init();
    addTabs();
    flowOf(_event).startFlow();
    _borderBackground->setTouchable(false);
    _levelNodeText->setText(rt::numberToText(_event.progress().currentProgress));
    _rewardsButton->setVisible(BootstrapConfig::getFeaturesConfig()->checkRewardsUI);
    const auto prize = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(
        EventRewardManager::prizeOfTheDay());  // replaced by another prize if the album is full
    if (prize) RewardElement::showIcon(*_dailyPrize, prize->asset);

    tap(_helpButton, [this] { showHelp(); });
    tap(_closeButton, [this] { onExit(); });
    tap(_rewardsButton, [this] { rt::make<DizzyOffCheckRewardsPopup>(_event)->displayPopUp(); });
    tap(_claimDailyButton, [this] { claimDailyChallenge(); });
    tap(_node, [this] {
        closePopUp();
        flowOf(_event).showPlayPopup();
    });

    if (auto* day = _event.secondaryCollection
                        ? Singleton::eventManager().timerUtil(*_event.secondaryCollection)
                        : nullptr) {
        day->addTextField(*_dailyTimer);
        on(*day, TextFieldTimerUtil::TIMER_COMPLETE, [this] { setDailyUI(); });
    }
    setDailyUI();
    exitWhenItExpires();
    tween(*_toolTipOrlo, 0.5).by(rt::Property::X, 10).ease(rt::ease::SineInOut).yoyo().endless();
}

void EOCHudPopup::addTabs() {
    const auto tab = [id = _event.id](const char* mode) -> std::function<void()> {
        return [id, mode] {
            NamedPopups::display("DizzyOffLeaderboardBasePopup", {.eventId = id, .subject = mode});
        };
    };
    const rt::Rect box = _hudContainer->localBounds();
    fitInto(box, _hudContainer->add<LeaderboardHudElement>(
                     std::array{tab("FIRST"), tab("current"), tab("legends")}));
}

void EOCHudPopup::onExit() {
    if (isClosing()) return;
    const rt::Ref<EOCHudPopup> self(this);
    closePopUp();
    leaveFlow(_event);
}

void EOCHudPopup::setDailyUI() {
    const Quest* quest = _event.getSecondaryQuest();
    const bool rewardWaits =
        quest && quest->isComplete() && !Progress::of(quest->id()).hasClaimed(quest->id());
    _claimDailyButton->setVisible(rewardWaits);
    _dailyTimerContainer->setVisible(quest && !rewardWaits);
    if (!quest || !quest->requirement() || _progressBarContainer->numChildren() == 0) return;

    RewardElement::showIcon(*_dailyChallengeIcon, GenericQuestManager::getIconTexture(*quest));
    while (_progressBarContainer->numChildren() > 1) _progressBarContainer->childAt(1).dispose();
    const int target = quest->requirement()->targetAmount();
    const double share = quest->requirement()->progressPercent();
    auto& bar =
        _progressBarContainer->add<ProgressBar>(_event.layoutOf("progressBar", "event_daily_progress_bar"),
                                                target, UIBuilderUIElement::Scaling::ToParent);
    bar.setTouchable(false);
    bar.setPercentProgress(share * 100);
    if (auto* done = bar.find<rt::TextField>("_progressText"))
        done->setText(
            rt::numberToText(std::round(share * target)).append("/").append(std::to_string(target)));
    fitInto(_progressBarContainer->childAt(0).bounds(), bar);
}

void EOCHudPopup::claimDailyChallenge() {
    const Quest* quest = _event.getSecondaryQuest();
    const std::string id = quest ? quest->id() : "";
    if (!quest || !quest->isComplete() || Progress::of(id).hasClaimed(id)) return setDailyUI();

    Progress::edit(id, [&id](Progress& progress) { progress.complete(id); });
    Singleton::eventRewardManager().payDailyChallenge(_event);
    FLPopUpManager::letThrough([this, &id] {
        UnseenPrizes::show(EventRewardManager::claimOf(id, id));
        FLPopUpManager::popFromQueue(*this);  // this popup stays open, and must not delay the prize
    });
    setDailyUI();
}

void EOCHudPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (rt::DisplayObject* overlay = rt::PopupLayer::current().overlayOf(*this))
        tween(*overlay, 0.2).alpha(1);
    if (isClosing()) return;
    if (Progress::markAsShown(_event.id, "FTUE")) showHelp();
    if (!_event.composite) return;

    News news;
    if (const EventDef* race = _event.composite->getEventByType(EventTypes::EVENT_TYPE_LEADERBOARD_FIRST))
        announceFirst(*race, news);
    if (const EventDef* legends = _event.composite->getEventByType(EventTypes::EVENT_TYPE_LEADERBOARD_LEGEND))
        for (const EventDef& board : legends->subEvents()) announceLegend(board, news);
    if (news.empty()) return;
    FLPopUpManager::letThrough([&] {
        for (auto& [popup, noteAsShown] : news) popup->pushToQueue(std::move(noteAsShown));
        FLPopUpManager::popFromQueue(*this);  // this popup stays open below the news
    });
}

void EOCHudPopup::announceFirst(const EventDef& race, News& news) {
    const std::optional<EventLeaderboardModule>& board = race.leaderboard;
    if (!board || !board->hasEnded) return;
    const bool isPaid = board->finalRewards && Singleton::eventRewardManager().payEnding(race);
    const auto showThePrize = [race, isPaid] {
        if (isPaid) Singleton::eventRewardManager().showEnding(race, {.mode = RewardShow::First});
    };
    if (!board->user || race.progress().hasShown("FIRST")) return showThePrize();
    news.emplace_back(rt::make<DizzyOffLeaderboardAchievementPopup>(race, *board->user),
                      [id = race.id, showThePrize] {
                          Progress::markAsShown(id, "FIRST");
                          showThePrize();  // shown next, before other news
                      });
}

void EOCHudPopup::announceLegend(const EventDef& event, News& news) {
    const std::optional<EventLeaderboardModule>& board = event.leaderboard;
    const std::string mark = std::string("LEGEND_").append(event.id);
    if (!board || !board->user) return;
    const bool isKnown = event.progress().hasShown(mark);
    if (board->user->rank == 0) {
        if (event.progress().collectionScore > 0 && !isKnown)
            news.emplace_back(rt::make<DizzyOffLeaderboardAchievementPopup>(event, *board->user),
                              [id = event.id, mark] { Progress::markAsShown(id, mark); });
    } else if (isKnown && !board->users.empty()) {
        news.emplace_back(
            rt::make<DizzyOffLeaderboardAchievementPopup>(event, board->users.front()),
            [id = event.id, mark] {
                Progress::edit(id, [&mark](Progress& progress) { std::erase(progress.shownPopups, mark); });
            });
    }
}

}  // namespace game
