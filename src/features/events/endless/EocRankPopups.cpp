#include "features/events/endless/EocRankPopups.h"

#include "features/events/EventClock.h"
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

// ---- the winner, or a new legend ----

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
    GSLeaderboardItem::showName(*_playerName, _who);
    _score->setText(rt::numberToText(_who.score()));
    GSLeaderboardItem::showPortrait(*_portrait, _who);
    RewardElement::showIcon(*_icon,
                            origin().getQuestObject().isObject() ? questIconOf(origin()) : _event.badgeImage);
    _event.type == EventTypes::EVENT_TYPE_LEADERBOARD_FIRST ? showRace() : showLegend();
    showRank();
    showSubscriberFrame();
    on(bus(), NotificationType::SUBSCRIPTION_STATE_CHANGED, [this] { showSubscriberFrame(); });
    exitWhenItExpires();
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
    _header->setText(localized(_who.isMe ? "event_dizzyoff_board_youlegend" : "event_dizzyoff_out_legend"));
    _message->setText(
        _who.isMe
            ? localized("congratulations").append("\n").append(localized("event_dizzyoff_board_legendtitle"))
            : localized("event_dizzyoff_lost_title"));
    const rt::Value titles = BootstrapConfig::getConfig(ConfigsNames::LEGEND_TITLES_CONFIG);
    const rt::Value& quest = origin().getQuestObject();
    for (const auto& [key, entry] : titles.members())
        if (_title && (quest["target"] == key || quest["quest_type"] == key))
            return _title->setText(localized(entry["title"].text()));
}

void DizzyOffLeaderboardAchievementPopup::showRank() {
    const Standings* standings = _event.standings();
    const bool isFirst = _who.rank == 0;
    const GSLeaderboardItem::Tier& tier = GSLeaderboardItem::tierAt(
        isFirst || !standings ? 0 : standings->tierOf(_who.rank).value_or(SIZE_MAX));
    _ribbonFirst->setVisible(isFirst);
    _ribbon->setVisible(!isFirst);
    _rank->setVisible(!isFirst);
    _rank->setText(std::to_string(_who.rank + 1));
    _rank->setColor(tier.rankColor);
    if (!tier.ribbon.empty()) RewardElement::showIcon(*_ribbon, tier.ribbon);
    RewardElement::showIcon(*_chest, tier.chest);
}

void DizzyOffLeaderboardAchievementPopup::showSubscriberFrame() {
    const bool isShown = GSLeaderboardItem::wearsTheSubscribersFrame(_who);
    for (rt::DisplayObject* frame : _subscriberFrame) frame->setVisible(isShown);
}

}  // namespace game
