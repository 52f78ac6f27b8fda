#include "features/events/endless/EocRankPopups.h"

#include "features/events/EventManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/SubscriptionManager.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/ConfigsNames.h"
#include "services/config/ThemeManager.h"
#include "ui/ContainerButton.h"

namespace game {
namespace {

const PopupClasses::Entry BOARD{EoCLeaderBoardPopup::NAME, EventPopup::named<EoCLeaderBoardPopup>};
const PopupClasses::Entry PARTY{AfterPartyCheckRewardsPopup::NAME,
                                EventPopup::named<AfterPartyCheckRewardsPopup>};
const PopupClasses::Entry CUP{DizzyOffCheckRewardsPopup::NAME, EventPopup::named<DizzyOffCheckRewardsPopup>};

}  // namespace

// ---- the prizes ----

BoardRewardsPopup::BoardRewardsPopup(const EventDef& event, std::string_view layoutName, rt::Name popupName)
    : CheckRewardsPopup(event, layoutName, popupName), _event(event),
      _board(event.leaderboard.value_or(EventLeaderboardModule{})) {}

RewardElement& BoardRewardsPopup::addReward(rt::ScrollContainer& row, const RewardDef& reward,
                                            const std::string& layout) {
    auto& element = row.content().add<RewardElement>(reward, layout);
    element.setScale(row.box().height / element.height());
    animateGlow(element.glow);
    return element;
}

void BoardRewardsPopup::setRewardsContainer() {
    const std::string layout = _event.layoutOf("checkRewards_final", RewardElement::DEFAULT_LAYOUT);
    for (std::size_t i = 0; i < std::min(_board.rankPlacement.size(), _rewardContainers.size()); ++i)
        for (const RewardDef& reward : _board.getRewardsForRank(_board.rankPlacement[i]))
            if (_rewardContainers[i]) addReward(*_rewardContainers[i], reward, layout);
}

void AfterPartyCheckRewardsPopup::setMilestoneContainer() {
    if (!_milestonesContainer) return;
    const std::string layout = _event.layoutOf("checkRewards_milestone", RewardElement::DEFAULT_LAYOUT);
    for (const EventGoalDef& milestone : _board.milestoneRewards) {
        for (const RewardDef& reward : milestone.rewards) {
            RewardElement& element = addReward(*_milestonesContainer, reward, layout);
            if (element.goal) element.goal->setText(std::to_string(milestone.amount));
            if (element.target) RewardElement::showIcon(*element.target, EventPopup::questIconOf(_event));
        }
    }
}

// ---- a first, or a legend ----

void DizzyOffLeaderboardAchievementPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("header", _header);
    b.maybe("title", _title);
    b.need("message", _message);
    b.need("buttonText", _buttonText);
    b.need("playerName", _playerName);
    b.need("rank", _rank);
    b.need("score", _score);
    b.need("portrait", _portrait);
    b.need("icon", _icon);
    b.need("ribbon", _ribbon);
    b.need("ribbonFirst", _ribbonFirst);
    b.need("chest", _chest);
    b.need("winBackground", _winBackground);
    b.need("loseBackground", _loseBackground);
    b.need("itemBackgroundVip", _subscriberFrame[0]);
    b.need("portraitBackgroundVip", _subscriberFrame[1]);
    b.need("vipCrown", _subscriberFrame[2]);
    b.need("playBtn", _playBtn);
    b.need("button_close", _button_close);
}

void DizzyOffLeaderboardAchievementPopup::init() {
    EventPopup::init();
    for (ContainerButton* exit : {_playBtn, _button_close}) tap(exit, [this] { closePopUp(); });
    _playerName->setText(_who.name);
    _score->setText(rt::numberToText(_who.score));
    LeaderboardItem::showPortrait(*_portrait, _who);
    RewardElement::showIcon(*_icon,
                            origin().getQuestObject().isObject() ? questIconOf(origin()) : _event.badgeImage);
    _event.type == EventTypes::EVENT_TYPE_LEADERBOARD_FIRST ? showRace() : showLegend();
    showRank();
    showSubscriberFrame();
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { showSubscriberFrame(); });
    exitWhenItExpires();
}

bool DizzyOffLeaderboardAchievementPopup::isThePlayer() const {
    const Standings* standings = _event.standings();
    return standings && standings->user && standings->user->id == _who.id;
}

const EventDef& DizzyOffLeaderboardAchievementPopup::origin() const {
    const EventDef* listed = Singleton::eventManager().getConfiguredEvent(_who.origin);
    return listed ? *listed : _event;
}

void DizzyOffLeaderboardAchievementPopup::showRace() {
    const bool hasWon = _who.rank == 0;
    (hasWon ? _loseBackground : _winBackground)->setVisible(false);
    _header->setText(localized(hasWon ? "event_dizzyoff_board_youfirst" : "event_dizzyoff_board_gotafirst"));
    _message->setText(
        hasWon
            ? localized("congratulations").append("\n").append(localized("event_dizzyoff_board_joyrewards"))
            : localized("event_dizzyoff_board_betterluck"));
    if (!hasWon) _buttonText->setText(localized("ok_button_label"));
}

void DizzyOffLeaderboardAchievementPopup::showLegend() {
    _loseBackground->setVisible(false);
    _header->setText(
        localized(isThePlayer() ? "event_dizzyoff_board_youlegend" : "event_dizzyoff_out_legend"));
    _message->setText(
        isThePlayer()
            ? localized("congratulations").append("\n").append(localized("event_dizzyoff_board_legendtitle"))
            : localized("event_dizzyoff_lost_title"));
    const rt::Value titles = BootstrapConfig::getConfig(ConfigsNames::LEGEND_TITLES_CONFIG);
    const rt::Value& quest = origin().getQuestObject();
    for (const auto& [key, entry] : titles.members())
        if (_title && (quest["target"] == key || quest["quest_type"] == key))
            return _title->setText(localized(entry["title"].text()));
}

void DizzyOffLeaderboardAchievementPopup::showRank() {
    const std::vector<int> bounds = _event.leaderboard ? _event.leaderboard->rankPlacement
                                    : _event.pvp       ? _event.pvp->rankPlacement
                                                       : std::vector<int>();
    const auto bracket = std::ranges::find_if(bounds, [this](int bound) { return bound >= _who.rank; });
    const bool isFirst = _who.rank == 0;
    const LeaderboardItem::Tier& tier =
        LeaderboardItem::TIERS[isFirst ? 0
                                       : std::min(bracket - bounds.begin(),
                                                  std::ssize(LeaderboardItem::TIERS) - 1)];
    _ribbonFirst->setVisible(isFirst);
    _ribbon->setVisible(!isFirst);
    _rank->setVisible(!isFirst);
    _rank->setText(std::to_string(_who.rank + 1));
    _rank->setColor(tier.rankColor);
    RewardElement::showIcon(*_ribbon, tier.ribbon);
    RewardElement::showIcon(*_chest, tier.chest);
}

void DizzyOffLeaderboardAchievementPopup::showSubscriberFrame() {
    using Subscriber = ThemeManager::Subscriber;
    const bool subscribes = isThePlayer() ? Singleton::subscriptionManager().isSubscriptionActive()
                                          : _who.subscriptionEnd > EventDef::now();
    const bool isShown =
        subscribes && Singleton::themeManager().validateThemeCondition(
                          "leaderboard", isThePlayer() ? Subscriber::ThePlayer : Subscriber::AFriend);
    for (rt::DisplayObject* frame : _subscriberFrame) frame->setVisible(isShown);
}

}  // namespace game
