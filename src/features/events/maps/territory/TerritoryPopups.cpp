#include "features/events/maps/territory/TerritoryPopups.h"

#include "data/StringUtil.h"
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/RewardElement.h"
#include "services/bus/NextLevelDef.h"
#include "services/device/CrashUploader.h"
#include "services/texts/TextManager.h"
#include "ui/popups/NamedPopups.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using rt::StringUtil::numbered;

using Progress = UserEventProgressVO;

rt::Ref<BaseUIBuilderPopup> makeComplete(const PopupContext& context) {
    const EventDef* event = EventPopup::eventOf(context);
    return event ? rt::make<EventTerritoryCompletePopup>(LevelCompletedBasePopup::resultOf(context), *event)
                 : nullptr;
}

const PopupClasses::Entry ENTRIES[] = {
    {EventTerritoryIntroPopup::NAME, EventPopup::named<EventTerritoryIntroPopup>},
    {EventTerritoryHelpPopup::NAME, EventPopup::named<EventTerritoryHelpPopup>},
    {EventTerritoryHelp02Popup::NAME, EventPopup::named<EventTerritoryHelp02Popup>},
    {EventTerritoryRewardInfoPopup::NAME, EventPopup::named<EventTerritoryRewardInfoPopup>},
    {EventTerritoryCompletePopup::NAME, makeComplete}};

void showGoalAmounts(const std::array<rt::TextField*, 3>& fields, const std::vector<EventGoalDef>& goals) {
    for (std::size_t i = 0; i < std::min(fields.size(), goals.size()); ++i)
        if (fields[i])
            fields[i]->setText(Singleton::textManager().getText("event_ftw_trucks", goals[i].amount));
}

}  // namespace

// ---- the introduction ----

void EventTerritoryIntroPopup::bind(rt::Binder& b) {
    EventIntroPopup::bind(b);
    b.need("spidersContainer", _spidersContainer);
    b.maybe("rewardContainer", _rewardContainer);  // unused; the trails' intro shares this layout
    for (std::size_t i = 0; i < _chestTexts.size(); ++i) b.maybe(numbered("chestText", i), _chestTexts[i]);
}

void EventTerritoryIntroPopup::init() {
    EventIntroPopup::init();
    showGoalAmounts(_chestTexts, _event.getGoals());
    EventParts::showSpidersInSeason(_spidersContainer);
    const auto isTheHelp = [](const std::string& shown) { return shown.find("FTUE") != shown.npos; };
    if (const auto shown = _event.progress().shownPopups; std::ranges::any_of(shown, isTheHelp)) return;
    Progress::edit(_event.id, [](Progress& progress) { progress.shownPopups.emplace_back("FTUE"); });
    after(0, [this] {  // once this popup is open, the help is queued right behind it
        rt::make<EventTerritoryHelpPopup>(_event, EventTerritoryHelpPopup::From::Intro)->insertFirstInQueue();
    });
}

// ---- the help ----

void EventTerritoryHelpPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("closeButton", _closeButton);
    b.need("goButton", _goButton);
}

void EventTerritoryHelpPopup::init() {
    EventPopup::init();
    tap(_closeButton, [this] { closePopUp(); });
    tap(_goButton, [this] { onGo(); });
}

void EventTerritoryHelpPopup::onGo() {
    const auto next = rt::make<EventTerritoryHelp02Popup>(_event);
    _from == From::Intro ? next->insertFirstInQueue() : next->displayPopUp();
    closePopUp();
}

// ---- the prizes ----

void EventTerritoryRewardInfoPopup::bind(rt::Binder& b) {
    EventPopup::bind(b);
    b.need("playBtn", _playBtn);
    b.need("button_close", _button_close);
    for (std::size_t i = 0; i < _prizes.size(); ++i) {
        b.need(numbered("prize", i), _prizes[i]);
        b.maybe(numbered("goalAmount", i), _goalAmounts[i]);
    }
}

void EventTerritoryRewardInfoPopup::init() {
    EventPopup::init();
    for (ContainerButton* exit : {_playBtn, _button_close}) tap(exit, [this] { closePopUp(); });
    const std::vector<EventGoalDef>& goals = _event.getGoals();
    const Progress progress = _event.progress();
    for (std::size_t i = 0; i < _prizes.size(); ++i) {
        _prizes[i]->setVisible(i < goals.size());
        if (i >= goals.size()) continue;
        const bool isReached = progress.count >= goals[i].amount || progress.hasCompleted(goals[i].id);
        for (const char* mark : {"text_complete", "check_icon"})
            if (rt::DisplayObject* shown = _prizes[i]->find(mark)) shown->setVisible(isReached);
        showRewards(*_prizes[i], isReached ? Rewards() : goals[i].rewards);
    }
    showGoalAmounts(_goalAmounts, goals);

    if (TextFieldTimerUtil* round = EventTerritoryDef::timerUtil(_event); round && _timerText) {
        // This text shows the time left in the round, not in the event.
        Singleton::eventManager().endTimer(*_timerText, _event.id);
        round->addTextField(*_timerText);
    }
}

void EventTerritoryRewardInfoPopup::showRewards(const rt::Container& prize, Rewards rewards) {
    constexpr std::size_t MOST = 6;
    if (rewards.size() > MOST) {
        Singleton::crashUploader().uploadErrorCustomText(
            "more rewards in event than can be displayed, pls fix");
        rewards.resize(MOST);
    }
    const auto& bundles = part<rt::Container>(prize, "container_rewardbundles");
    const std::string fitting = numbered("bundle", rewards.size());
    for (const auto& bundle : bundles.children()) bundle->setVisible(bundle->name() == fitting);
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        const RewardDef& reward = rewards[i];
        const auto& bundle = part<rt::Container>(bundles, fitting);
        RewardElement::showIcon(part<rt::Image>(bundle, numbered("image", i)),
                                reward.name == "plus_extra_moves" ? "add_moves_booster_icon_1"
                                                                  : reward.asset);
        part<rt::TextField>(bundle, numbered("amount", i)).setText(amountText(reward));
    }
}

// ---- after a win ----

EventTerritoryCompletePopup::EventTerritoryCompletePopup(LevelResult result, const EventDef& event)
    : LevelCompletedBasePopup(std::move(result), event.layoutOf("complete", "territory_event_win_popup"),
                              NAME),
      _eventId(event.id) {
    _ignoreExit = true;
}

void EventTerritoryCompletePopup::bind(rt::Binder& b) {
    LevelCompletedBasePopup::bind(b);
    b.need("spidersContainer", _spidersContainer);
}

void EventTerritoryCompletePopup::init() {
    LevelCompletedBasePopup::init();
    EventParts::showSpidersInSeason(_spidersContainer);
    if (_text_header) _text_header->setText(localized("event_ftw_stall_won"));
}

void EventTerritoryCompletePopup::onNextButton() {
    if (isBusy()) return;
    _toTheMarket = true;
    closePopUp();
}

void EventTerritoryCompletePopup::onExit() {
    if (isBusy()) return;
    _toTheMarket = false;
    LevelCompletedBasePopup::onExit();
}

// Whatever closes this popup (it may be an advert), the player must leave the finished board.
void EventTerritoryCompletePopup::onExitCallback() {
    LevelCompletedBasePopup::onExitCallback();
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    if (_toTheMarket && event && !EventClock::isOver(*event))
        return void(NamedPopups::queueOnce("TerritoryDisplayPopup", {.eventId = _eventId}));
    bus().send(NotificationType::NEXT_LEVEL);
    bus().send(NotificationType::BACK_TO_MAP);
}

}  // namespace game
