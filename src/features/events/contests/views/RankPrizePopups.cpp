#include "features/events/contests/views/RankPrizePopups.h"

#include "features/events/contests/views/LeaderboardItems.h"
#include "features/rewards/RewardElement.h"

namespace game {
namespace {

template <class Popup> rt::Ref<BaseUIBuilderPopup> withAWayOn(const PopupContext& context) {
    const EventDef* event = EventPopup::eventOf(context);
    return event ? rt::make<Popup>(*event, context.onConfirm) : nullptr;
}

const PopupClasses::Entry ENTRIES[] = {
    {EventLeaderboardHelpPopup::NAME, withAWayOn<EventLeaderboardHelpPopup>},
    {EventLeaderBoardHelpPopupV2::NAME, withAWayOn<EventLeaderBoardHelpPopupV2>},
    {PVPCheckRewardsPopup::NAME, EventPopup::named<PVPCheckRewardsPopup>}};

std::vector<int> boundsOf(const EventDef& event) {
    return event.standings() ? event.standings()->tierBounds() : std::vector<int>();
}

// For example "4-10" for the ranks 3 to 9, as ranks start at 0.
std::string placesOf(const std::vector<int>& bounds, std::size_t tier) {
    return std::to_string(tier == 0 ? 1 : bounds[tier - 1] + 2)
        .append("-")
        .append(std::to_string(bounds[tier] + 1));
}

class EventLeaderBoardHelpItem : public UIBuilderUIElement {
public:
    EventLeaderBoardHelpItem()
        : UIBuilderUIElement("EventLeaderBoardHelpItem", "event_leaderboard_help_item", Scaling::ToParent) {}

    void init(const std::vector<int>& bounds, std::size_t index, const Rewards& rewards) {
        constexpr float WIDTH = 300, SCALE = 0.8f;
        const GSLeaderboardItem::Tier& tier = GSLeaderboardItem::tierAt(index);
        const bool isTheWinners = bounds[index] == 0;
        auto& ribbon = part<rt::Image>(*_sprite, "ribbon");
        auto& rank = part<rt::TextField>(*_sprite, "rank");
        part<rt::TextField>(*_sprite, "goalTitle").setText(localized(tier.title));
        part(*_sprite, "ribbonFirst").setVisible(isTheWinners);
        ribbon.setVisible(!isTheWinners);
        rank.setVisible(!isTheWinners);
        rank.setText(placesOf(bounds, index));
        rank.setColor(tier.rankColor);
        if (!tier.ribbon.empty()) RewardElement::showIcon(ribbon, tier.ribbon);
        EventPopup::showPrizes(part<rt::Container>(*_sprite, "scrollContainer"), rewards, WIDTH, SCALE);
    }
};

}  // namespace

RankingInfoPopup::RankingInfoPopup(rt::Name popupName, const EventDef& event, std::function<void()> onLeaving)
    : EventPopup(popupName, event.layoutOf(POPUP_NAME_LEADERBOARD_HELP, "leaderboard_rankinginfo_popup"),
                 event, BackKey::Closes),
      _onLeaving(std::move(onLeaving)) {}

void RankingInfoPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("button_close", _button_close);
    b.maybe("playBtn", _playBtn);
    b.maybe("scrollContainer", _scrollContainer);
}

void RankingInfoPopup::init() {
    EventPopup::init();
    for (ContainerButton* exit : {_button_close, _playBtn}) tap(exit, [this] { onExit(); });
}

void RankingInfoPopup::onExit() {
    closeThen([onLeaving = std::exchange(_onLeaving, {})] {
        if (onLeaving) onLeaving();
    });
}

void EventLeaderboardHelpPopup::init() {
    RankingInfoPopup::init();
    const std::vector<int> bounds = boundsOf(_event);
    for (std::size_t i = 0; i < bounds.size(); ++i) {
        auto* block = _sprite->find<rt::Container>(std::string("rank").append(std::to_string(i)));
        if (!block) break;
        const std::size_t tier = bounds.size() - 1 - i;
        block->setVisible(true);
        showRewards(*block, _event.standings()->getRewardsForRank(bounds[tier]));
        if (auto* ranks = block->find<rt::TextField>("ranks")) ranks->setText(placesOf(bounds, tier));
    }
    exitWhenItExpires();
}

void EventLeaderboardHelpPopup::showRewards(const rt::Container& block, const Rewards& rewards) {
    for (std::size_t i = 0;; ++i) {
        auto* image = block.find<rt::Image>(std::string("image").append(std::to_string(i)));
        auto* amount = block.find<rt::TextField>(std::string("amount").append(std::to_string(i)));
        if (!image || !amount) return;
        image->setVisible(i < rewards.size());
        amount->setVisible(i < rewards.size());
        if (i >= rewards.size()) continue;
        RewardElement::showIcon(*image, rewards[i].asset);
        amount->setText(rewards[i].isTimed() ? rewards[i].fixedAmount() : amountText(rewards[i]));
    }
}

void EventLeaderBoardHelpPopupV2::init() {
    RankingInfoPopup::init();
    if (!_scrollContainer) return;
    _scrollContainer->setOptions({.horizontal = false, .elasticEdges = false, .scrollBar = false});
    const std::vector<int> bounds = boundsOf(_event);
    for (std::size_t tier = 0; tier < bounds.size(); ++tier)
        _scrollContainer->content().add<EventLeaderBoardHelpItem>().init(
            bounds, tier, _event.standings()->getRewardsForRank(bounds[tier]));
}

// ---- all of an event's prizes ----

std::vector<int> ContestRewardsPopup::getRanks() const {
    return boundsOf(_event);
}

RewardElement& ContestRewardsPopup::addReward(rt::ScrollContainer& row, const RewardDef& reward,
                                              std::string_view popupKey) {
    const std::string layout = _event.layoutOf(popupKey, RewardElement::DEFAULT_LAYOUT);
    auto& element = row.content().add<RewardElement>(reward, layout);
    element.setScale(row.box().height / element.height());
    animateGlow(element.glow);
    return element;
}

void ContestRewardsPopup::addRewards(rt::ScrollContainer* row, const Rewards& rewards) {
    if (!row) return;
    row->setOptions({.vertical = false, .scrollBar = false});
    for (const RewardDef& reward : rewards) addReward(*row, reward, "checkRewards_final");
}

void ContestRewardsPopup::setRewardsContainer() {
    const std::vector<int> bounds = getRanks();
    for (std::size_t i = 0; i < std::min(bounds.size(), _rewardContainers.size()); ++i)
        addRewards(_rewardContainers[i], _event.standings()->getRewardsForRank(bounds[i]));
}

void ContestRewardsPopup::setMilestoneContainer() {
    if (!_milestonesContainer || !_event.standings()) return;
    _milestonesContainer->setOptions({.vertical = false, .scrollBar = false});
    for (const EventGoalDef& milestone : _event.standings()->milestoneRewards()) {
        for (const RewardDef& reward : milestone.rewards) {
            RewardElement& element = addReward(*_milestonesContainer, reward, "checkRewards_milestone");
            if (element.goal) element.goal->setText(std::to_string(milestone.amount));
            if (element.target) RewardElement::showIcon(*element.target, EventPopup::questIconOf(_event));
        }
    }
}

}  // namespace game
