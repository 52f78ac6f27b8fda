#include "features/events/maps/MinimapEventPopups.h"

#include "features/events/popups/RewardsInfoLayout.h"
#include "features/rewards/Rewarder.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/player/Components.h"

namespace game {
namespace {

rt::Ref<BaseUIBuilderPopup> makeRewardInfo(const PopupContext& context) {
    const EventDef* event = EventPopup::eventOf(context);
    return event ? rt::make<EventRewardInfoPopup>(*event, context.amount) : nullptr;
}

const PopupClasses::Entry ENTRIES[] = {{EventRewardInfoPopup::NAME, makeRewardInfo},
                                       {EventHardLevelsPopup::NAME, EventPopup::named<EventHardLevelsPopup>},
                                       {EventRerunPopup::NAME, EventPopup::named<EventRerunPopup>},
                                       {EventWetIntroPopup::NAME, EventPopup::named<EventWetIntroPopup>}};

void showGoal(rt::Container* place, const EventDef& event, int index) {
    const std::vector<EventGoalDef>& goals = event.getGoals();
    if (!place || goals.empty()) return;
    const rt::Rect frame = place->localBounds();
    const EventGoalDef& goal = goals[std::size_t(std::clamp(index, 0, int(goals.size()) - 1))];
    for (const RewardDef& reward : goal.rewards)
        if (reward.type == Rewarder::REWARD_COMPONENT)
            Singleton::assetLoader().loadSceneAtOnce(collectibleOf(reward.name));
    auto& strip = place->add<RewardsInfoLayout>(goal);
    strip.scaleToWidth(frame.width);
    strip.alignPivot();
    strip.setPosition(frame.center());
}

}  // namespace

// ---- a goal's prize ----

EventRewardInfoPopup::EventRewardInfoPopup(const EventDef& event, int goalIndex)
    : EventPopup(NAME, event.layoutOf("reward", "event_map_reward_popup"), event, BackKey::Closes),
      _goalIndex(goalIndex) {}

void EventRewardInfoPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.maybe("playBtn", _playBtn);
    b.maybe("closeBtn", _closeBtn);
    b.maybe("button_close", _button_close);
    b.maybe("rewardContainer", _rewardContainer);
    b.maybe("bubbleDecoration", _bubbleDecoration);
    b.maybe("bubbleDecorationPos", _bubbleDecorationPos);
}

void EventRewardInfoPopup::init() {
    EventPopup::init();
    for (ContainerButton* exit : {_playBtn, _closeBtn, _button_close}) tap(exit, [this] { onExit(); });
    showGoal(_rewardContainer, _event, _goalIndex);
}

void EventRewardInfoPopup::onDisplayPopUpTweenComplete(rt::Action shown) {
    EventPopup::onDisplayPopUpTweenComplete(std::move(shown));
    if (_bubbleDecoration && _bubbleDecorationPos)
        _bubbleDecoration->setPosition(_bubbleDecorationPos->position());
}

// ---- notices ----

void EventHardLevelsPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("playBtn", _playBtn);
}

void EventHardLevelsPopup::init() {
    EventPopup::init();
    tap(_playBtn, [this] { closePopUp(); });
}

EventRerunPopup::EventRerunPopup(const EventDef& event, rt::Action closeCallback)
    : EventPopup(NAME, event.layoutOf("rerun", "pellix_event_rerun_info_popup"), event, BackKey::Ignored) {
    setExitCallback(std::move(closeCallback));
}

void EventRerunPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("okayBtn", _okayBtn);
}

void EventRerunPopup::init() {
    EventPopup::init();
    tap(_okayBtn, [this] { closePopUp(); });
}

// ---- the introduction ----

void EventWetIntroPopup::bind(rt::Binder& b) {
    EventIntroPopup::bind(b);
    b.maybe("rewardContainer", _rewardContainer);
    b.maybe("spidersContainer", _spidersContainer);  // only the territory's intro uses it
}

void EventWetIntroPopup::init() {
    EventIntroPopup::init();
    showGoal(_rewardContainer, _event, int(_event.getGoals().size()) - 1);
}

}  // namespace game
