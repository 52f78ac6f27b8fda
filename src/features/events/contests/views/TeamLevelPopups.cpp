// What a team can win, and what it loses if the player gives up a level.
#include "features/events/EventManager.h"
#include "features/events/contests/views/RankPrizePopups.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/RewardElement.h"
#include "runtime/Runtime.h"
#include "services/texts/TextManager.h"
#include "ui/popups/NamedPopups.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

class EventTeamConfirmQuitGamePopUp : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTeamConfirmQuitGamePopUp";
    EventTeamConfirmQuitGamePopUp(const EventDef& event, std::function<void()> yesFunction)
        : EventPopup(NAME, "team_event_quit_popup", event, BackKey::Ignored), _yes(std::move(yesFunction)) {}

private:
    void init() override {
        EventPopup::init();
        part<rt::TextField>(*_sprite, "score").setText(EventParts::prizeOfTheNode(_event));
        const auto tellTheCost = [this] {
            part<rt::TextField>(*_sprite, "description").setText(EventParts::costOfLeaving());
        };
        tellTheCost();
        every(1, tellTheCost);  // the round may end meanwhile
        if (_timerText && _event.roundsModule) {
            Singleton::eventManager().endTimer(*_timerText, _event.id);
            _countdown = EventParts::countDownTheRound(_event, *_timerText);
        }
        if (!_yes) _yes = [] { rt::runtime().quit(); };
        for (const char* resume : {"button_close", "Resume_button"})
            buttonEvent(resume, [this] { closePopUp(); });
        buttonEvent("Quit_button", [this] { closeThen(_yes); });
    }

    std::function<void()> _yes;
    rt::Ref<TextFieldTimerUtil> _countdown;
};

class EventTeamAreYouSurePopup : public AreYouSurePopup {
public:
    static constexpr rt::Name NAME = "EventTeamAreYouSurePopup";
    EventTeamAreYouSurePopup(const EventDef& event, int levelId)
        : AreYouSurePopup(levelId, event.id, event.layoutOf("areyousure", "team_event_areyousure_popup"),
                          NAME) {}

private:
    void onHelp() override { NamedPopups::display("EventHelpPopup", {.eventId = _eventId}); }
};

class TeamVSTeamCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "TeamVSTeamCheckRewardsPopup";
    explicit TeamVSTeamCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "team_event_check_rewards_popup", NAME) {}

private:
    // Shows the prizes of the winners' best player, of the other winners, and of the losers.
    void setRewardsContainer() override {
        using enum RoundDef::Outcome;
        if (!_event.roundsModule) return;
        for (std::size_t i = 0;
             const auto& [rank, outcome] : {std::pair{0, Won}, std::pair{1, Won}, std::pair{0, Lost}})
            addRewards(_rewardContainers[i++], _event.roundsModule->getRoundRewards(
                                                   _event.roundsModule->currentRound(), rank, outcome));
    }

    void setMilestoneContainer() override {
        if (!_milestonesContainer) return;
        _milestonesContainer->setOptions({.vertical = false, .scrollBar = false});
        for (int node = 1; const EventGoalDef& goal : _event.getGoals()) {
            for (const RewardDef& reward : goal.rewards)
                if (rt::TextField* label =
                        addReward(*_milestonesContainer, reward, "checkRewards_milestone").goal)
                    label->setText(Singleton::textManager().getText("passed_friend_level", node));
            ++node;
        }
    }
};

using Made = rt::Ref<BaseUIBuilderPopup>;
const PopupClasses::Entry ENTRIES[] = {
    {EventTeamConfirmQuitGamePopUp::NAME,
     [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<EventTeamConfirmQuitGamePopUp>(*event, context.onConfirm) : nullptr;
     }},
    {EventTeamAreYouSurePopup::NAME,
     [](const PopupContext& context) -> Made {
         const EventDef* event = EventPopup::eventOf(context);
         return event ? rt::make<EventTeamAreYouSurePopup>(*event, context.levelId) : nullptr;
     }},
    {TeamVSTeamCheckRewardsPopup::NAME, EventPopup::named<TeamVSTeamCheckRewardsPopup>}};

}  // namespace
}  // namespace game
