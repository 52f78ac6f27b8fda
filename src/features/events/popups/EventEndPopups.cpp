#include "features/events/popups/EventEndPopups.h"

#include "features/album/AlbumConfig.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/views/EventTeamScoreView.h"
#include "features/events/contests/views/LeaderboardItems.h"
#include "features/events/popups/RewardsInfoLayout.h"
#include "features/rewards/RewardElement.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/tutorial/FTUEHand.h"
#include "runtime/controls/Group.h"
#include "runtime/display/Image.h"
#include "runtime/text/TextField.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"
#include "services/texts/PlaceText.h"
#include "ui/ContainerButton.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;

const PopupClasses::Entry END{EventEndPopup::NAME, EventPopup::named<EventEndPopup>};
const PopupClasses::Entry REWARDS{EventEndRewardsPopup::NAME, EventPopup::named<EventEndRewardsPopup>};

void fill(rt::Container& place, rt::Ref<rt::DisplayObject> content) {
    const rt::Rect box = place.localBounds(), size = content->localBounds();
    content->alignPivot();
    content->setScale(std::min(box.width / size.width, box.height / size.height));
    content->setPosition(box.center());
    place.addChild(std::move(content));
}

}  // namespace

// ---- the player's place ----

void EventEndPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("playBtn", _playBtn);
    b.maybe("score", _score);
    b.maybe("portrait", _portrait);
    b.maybe("rank", _rank);
    b.maybe("rankName", _rankName);
    b.maybe("icon", _icon);
    b.maybe("rewardContainer", _rewardContainer);
    b.maybe("leaderboardItem", _leaderboardItem);
    b.maybe("team_vs_team_score", _team_vs_team_score);
}

void EventEndPopup::init() {
    EventPopup::init();
    if (const EventGoalDef* tier = tierReached(); tier && !tier->rewards.empty())
        showTier(*tier, *_event.fakePvp->user);
    if (_event.kind().isForTeams()) showTeams();
    tap(_playBtn, [this] { onExit(); });
}

const EventGoalDef* EventEndPopup::tierReached() const {
    if (!_event.fakePvp || !_event.fakePvp->user || _event.fakePvp->user->score() == 0) return nullptr;
    const EventGoalDef* narrowest = nullptr;
    for (const EventGoalDef& tier : _event.fakePvp->parsedGoals())
        if (tier.amount >= _event.fakePvp->user->rank && (!narrowest || tier.amount < narrowest->amount))
            narrowest = &tier;
    return narrowest;
}

void EventEndPopup::showTier(const EventGoalDef& tier, const GSUserInfo& player) {
    if (_rewardContainer) fill(*_rewardContainer, rt::make<RewardsInfoLayout>(tier));
    showRankBadge(player.rank);
    if (_score) _score->setText(rt::numberToText(_event.progress().pvpScore));
    if (_rank) _rank->setText(std::to_string(player.rank + 1));
    if (_portrait) GSLeaderboardItem::showPortrait(*_portrait, player);
    if (_icon) RewardElement::showIcon(*_icon, questIconOf(_event));
    if (_rankName) _rankName->setText(localized(tier.id));
}

void EventEndPopup::showRankBadge(int position) {
    const std::vector<int>& limits = _event.fakePvp->rankPlacement;
    int shown = int(limits.size()) - 1;
    while (shown >= 0 && limits[std::size_t(shown)] < position) --shown;
    const std::string name = std::string("rank_").append(std::to_string(shown));
    for (const auto& badge : part<rt::Container>(*_sprite, "player_rank_container").children()) {
        badge->setVisible(badge->name() == name);
        if (badge->visible())
            part<rt::TextField>(*badge.as<rt::Container>(), "rank").setText(std::to_string(position + 1));
    }
}

void EventEndPopup::showTeams() {
    const GSUserInfo player = _event.tvt ? _event.tvt->user.value_or(GSUserInfo()) : GSUserInfo();
    if (_leaderboardItem) fill(*_leaderboardItem, rt::make<TeamLeaderboardItem>(_event, player));
    if (_team_vs_team_score) fill(*_team_vs_team_score, rt::make<EventTeamScoreView>(_event));
    Progress::edit(_event.id, [](Progress& progress) {
        progress.shownEventCheckLevels.clear();
        progress.claimedGoals.clear();
        progress.completedGoals.clear();
        progress.currentProgress = 0;
        progress.completed = false;
        progress.goalsReset = progress.tvtEndOfLevel = true;
        ++progress.tvtEndOfLevelsAmount;
    });
}

void EventEndPopup::onExit() {
    if (isClosing()) return;
    const rt::Ref<EventEndPopup> self(this);
    closePopUp();
    if (!_event.kind().isForTeams()) return;
    bus().send(NotificationType::EVENT_RESET_NODES);
    afterVignette(_event.startVignette, [id = _event.id] { openMap(id); });
}

// ---- the prize ----

EventEndRewardsPopup::EventEndRewardsPopup(const EventDef& event, Rewards rewards)
    : EventPopup(NAME, event.layoutOf("endRewards", "event_end_rewards_popup"), event, BackKey::Ignored),
      _rewards(std::move(rewards)) {}

void EventEndRewardsPopup::build() {
    EventPopup::build();
    if (const auto result = EventRewardManager::finalResultOf(_event); result && _rewards.empty())
        _rewards = result->rewards;
    remember(_rewards);
}

std::optional<Rewards> EventEndRewardsPopup::pendingRewardsOf(const std::string& eventId) {
    return rt::readRecord<std::optional<Rewards>>(
        Singleton::localPersist().localData().pendingEventRewards[eventId]["pendingRewards"]);
}

void EventEndRewardsPopup::remember(std::optional<Rewards> rewards) const {
    const rt::Value record =
        rewards ? rt::Value::object({{"pendingRewards", rt::writeRecord(*rewards)}}) : rt::Value();
    Singleton::localPersist().edit([&](LocalData& data) { data.pendingEventRewards.set(_event.id, record); });
}

void EventEndRewardsPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("claimButton", _claimButton);
    b.need("rankText", _rankText);
    b.maybe("title", _title);
    b.maybe("verdict", _verdict);
    b.maybe("hint", _hint);
    b.need("layoutGroup", _layoutGroup);
}

void EventEndRewardsPopup::init() {
    EventPopup::init();
    tap(_claimButton, [this] {
        FLPopUpManager::closeAllPopUps();
        closePopUp();
    });
    on(bus(), NotificationType::CLAIM_REWARD,
       [this](const rt::Weak<RewardElement>& element) { onRewardTapped(element.get()); });
    _layoutGroup->setArrangement({.kind = rt::Arrangement::Flow,
                                  .gap = 40,
                                  .hAlign = rt::HAlign::Center,
                                  .vAlign = rt::VAlign::Center});
    // The title distinguishes two contests that end at the same time.
    if (_title && !_event.title.empty()) _title->setText(localized(_event.title));
    showRank();
    showRewards();
    showHint();
}

void EventEndRewardsPopup::showRank() {
    const Standings* standings = _event.standings();
    const int rank = standings && standings->user ? std::max(standings->user->rank, 0) : 0;
    _rankText->setText(localized("event_reward_popup_rank").append(" ").append(placeText(rank + 1)));
    if (!_verdict || !_event.tvt) return;
    _verdict->setText(localized(_event.tvt->isWinning() ? "event_team_won" : "event_team_lost"));
    _verdict->setVisible(true);
}

void EventEndRewardsPopup::showRewards() {
    constexpr float BOB = -15;
    if (_hint) _hint->setVisible(_rewards.size() > 1);
    _layoutGroup->setWidth(_rewards.size() == 4 ? 350 : 500);
    _layoutGroup->setPivotX(_layoutGroup->box().width / 2);
    _layoutGroup->removeChildren();
    _elements.clear();
    for (const RewardDef& reward : _rewards) {
        const bool isAPack = reward.type == Rewarder::REWARD_STICKER_PACK;
        auto& element = _layoutGroup->add<RewardElement>(
            reward, RewardElement::Options{.layout = "new_reward_element",
                                           .rolledStickers = isAPack ? givenFor({reward}) : Rewards()});
        element.setScale(_rewards.size() > 6 ? 0.9f : 1.1f);
        tween(element.image(), 1.25)
            .by(rt::Property::Y, BOB)
            .ease(rt::ease::SineInOut)
            .delay(0.5 * double(_elements.size()))
            .yoyo()
            .endless();
        _elements.push_back(&element);
    }
}

void EventEndRewardsPopup::showHint() {
    const int step = Singleton::user().ftueRewardPopupStep();
    if (step == NoHint || (step == AtAReward && _elements.empty())) return;
    _layoutGroup->validate();
    const rt::Rect box =
        step == AtAReward ? _elements.front()->boundsIn(*_sprite) : _claimButton->boundsIn(*_sprite);
    auto& hand = _sprite->add<FTUEHand>();
    hand.setScale(hand.scale() / _sprite->scale());
    hand.setTouchable(false);
    hand.setPosition(box.center() + (step == AtAReward ? rt::Point{box.width / 2, box.height / 4}
                                                       : rt::Point{box.width / 3, 0}));
    hand.play();
    _hand = hand;
}

void EventEndRewardsPopup::onRewardTapped(const RewardElement* element) {
    const auto tapped = std::ranges::find(_elements, element);
    if (tapped == _elements.end() || isClosing()) return;
    pay();
    _rewards.erase(_rewards.begin() + (tapped - _elements.begin()));
    remember(_rewards);
    Singleton::user().setFtueRewardPopupStep(AtTheButton);
    _hand.with([](rt::DisplayObject& hand) { hand.dispose(); });
    _rewards.empty() ? closePopUp() : showRewards();
}

bool EventEndRewardsPopup::pay() const {
    const EventDef* now = Singleton::eventManager().getConfiguredEvent(_event.id);
    return Singleton::eventRewardManager().payEnding(now ? *now : _event);
}

// What the player really received for these rewards: for a pack, its stickers.
Rewards EventEndRewardsPopup::givenFor(const Rewards& rewards) const {
    Rewards given = UnseenPrizes::goodsOf(EventRewardManager::finalClaimOf(_event.id));
    std::erase_if(given, [&rewards](const RewardDef& goods) {
        return std::ranges::none_of(rewards, [&goods](const RewardDef& reward) {
            return goods.parent.empty() ? goods.name == reward.name || goods.originalRewardName == reward.name
                                        : goods.parent == AlbumSettings::packId(reward.name);
        });
    });
    return given;
}

// If the server has not sent the prize yet, it cannot be paid, and is offered again after the next start.
void EventEndRewardsPopup::closePopUp(rt::Action closed, TweenMotion motion) {
    const rt::Ref<EventEndRewardsPopup> self(this);
    const bool isPaid = !std::exchange(_isSettled, true) && pay();
    EventPopup::closePopUp(std::move(closed), std::move(motion));
    if (!isPaid) return;
    remember(std::nullopt);
    EventRewardManager::noteEndingAsShown(_event);
    Singleton::user().setFtueRewardPopupStep(NoHint);
    const auto seen = [claim = EventRewardManager::finalClaimOf(_event.id)] { UnseenPrizes::forget(claim); };
    FLPopUpManager::letThrough([&] { Rewarder::showRewardPopups(givenFor(_rewards), {.onClose = seen}); });
}

}  // namespace game
