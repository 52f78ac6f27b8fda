// The league: registration, the standings of a round, and the final prize.
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/views/LeaderboardPopups.h"
#include "features/events/contests/views/RankPrizePopups.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;
constexpr std::string_view TICKET = Rewarder::REWARD_WEEKEND_LEAGUE_KEY;

TextManager& texts() {
    return Singleton::textManager();
}

class EventWeekendLeagueHelpPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "EventWeekendLeagueHelpPopup";
    explicit EventWeekendLeagueHelpPopup(std::string eventId = {},
                                         std::string_view layoutName = "weekend_league_help_01_popup")
        : UIBuilderPopup(NAME, layoutName, BackKey::Closes), _eventId(std::move(eventId)) {}

    void onExit() override { _ftuePart2 && !_ftuePart2->visible() ? showPage(2) : closePopUp(); }

private:
    void bind(rt::Binder& b) override {
        UIBuilderPopup::bind(b);
        b.need("nextButton", _nextButton);
        b.need("ftuePart1", _ftuePart1);
        b.need("ftuePart2", _ftuePart2);
    }

    void init() override {
        UIBuilderPopup::init();
        showPage(1);
        tap(_nextButton, [this] { onExit(); });
        const std::string mark = std::string("intro").append(_eventId);
        if (!_eventId.empty() && !Progress::of(_eventId).hasShown(mark))
            Progress::edit(_eventId, [&mark](Progress& progress) { progress.shownPopups.push_back(mark); });
    }

    void showPage(int page) {
        _ftuePart1->setVisible(page == 1);
        _ftuePart2->setVisible(page == 2);
        part<rt::TextField>(*_nextButton, "text")
            .setText(localized(page == 1 ? "event_generic_next" : "event_got_it"));
    }

    std::string _eventId;
    ContainerButton* _nextButton = nullptr;
    rt::DisplayObject *_ftuePart1 = nullptr, *_ftuePart2 = nullptr;
};

class WeekendLeaguePreEventPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "WeekendLeaguePreEventPopup";
    explicit WeekendLeaguePreEventPopup(const EventDef& event)
        : EventPopup(NAME, "weekend_league_pre_event_popup", event, BackKey::Closes),
          _registration(event.preEvent.value_or(PreEventDef{})) {}

private:
    void bind(rt::Binder& b) override {
        EventPopup::bind(b);
        b.need("registerButton", _registerButton);
        b.need("purchaseButton", _purchaseButton);
    }

    void init() override {
        EventPopup::init();
        const bool isOpen = EventClock::now() < _registration.endTime;
        part(*_sprite, "timerContainer").setVisible(isOpen);
        _countdown =
            rt::make<TextFieldTimerUtil>(rt::Milliseconds(isOpen ? _registration.endTime : _event.endTime),
                                         Singleton::serverTimeManager());
        if (_timerText) {
            Singleton::eventManager().endTimer(*_timerText, _event.id);
            _countdown->addTextField(*_timerText);
        }
        on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] { closePopUp(); });
        buttonEvent("closeButton", [this] { closePopUp(); });
        buttonEvent("helpButton", [] { rt::make<EventWeekendLeagueHelpPopup>()->displayPopUp(); });
        tap(_purchaseButton, [this] { onPurchase(); });
        tap(_registerButton, [this] { onRegister(); });
        applyLayout();
    }

    int required() const { return _registration.registration["amount"].toInt(); }
    int missing() const { return std::max(required() - Singleton::user().getEventCurrency(TICKET), 0); }
    int cost() const { return missing() * _registration.purchase_registration["cost_amount"].toInt(); }
    bool mayRegister() const {
        return !_event.progress().registered && EventClock::now() < _registration.endTime;
    }

    void applyLayout() {
        const bool isRegistered = _event.progress().registered;
        const auto show = [this](std::initializer_list<const char*> names, bool visible) {
            for (const char* name : names) part(*_sprite, name).setVisible(visible);
        };
        show({"buttons", "keysContainer"}, mayRegister());
        show({"registeredMessageText1", "registeredMessageText2"}, isRegistered);
        show({"notQualifiedMessageText", "alreadyStartedMessageText"}, !isRegistered && !mayRegister());
        part<rt::TextField>(*_sprite, "keysAmountText")
            .setText(std::to_string(Singleton::user().getEventCurrency(TICKET))
                         .append("/")
                         .append(std::to_string(required())));
        part<rt::TextField>(*_sprite, "purchaseButtonText")
            .setText(texts()
                         .getText("weekend_league_key_buy", missing())
                         .append(" ")
                         .append(std::to_string(cost())));
        _purchaseButton->setVisible(missing() > 0);
        _registerButton->setEnabled(missing() == 0);
        if (missing() == 0) _registerButton->setX(0);
    }

    void onPurchase() {
        if (missing() == 0 || !mayRegister()) return;
        onButtonClick("buy");
        User& user = Singleton::user();
        const int tickets = missing(), shortfall = cost() - user.getCurrencyBalance("coins");
        if (shortfall > 0) return bus().send(NotificationType::STORE_POPUP_OPEN, {.minValue = shortfall});
        if (!user.spendCurrency(cost(), "coins")) return;
        user.addEventCurrency(TICKET, tickets);
        Singleton::gs().saveSoon();
        applyLayout();
    }

    void onRegister() {
        if (!mayRegister() || !_registration.registerToEvent(_event)) return;
        Singleton::gs().saveSoon();
        Contests::instance().getGroup(_event);
        applyLayout();
    }

    const PreEventDef _registration;
    ContainerButton *_registerButton = nullptr, *_purchaseButton = nullptr;
    rt::Ref<TextFieldTimerUtil> _countdown;
};

class WeekendLeagueLeaderboardPopup : public PvpLeaderboardPopup {
public:
    static constexpr rt::Name NAME = "WeekendLeagueLeaderboardPopup";
    explicit WeekendLeagueLeaderboardPopup(const EventDef& event)
        : PvpLeaderboardPopup(event, NAME, "weekend_league_leaderboard_popup") {}

private:
    void bind(rt::Binder& b) override {
        PvpLeaderboardPopup::bind(b);
        b.maybe("roundText", _roundText);
        b.maybe("roundTimer", _roundTimer);
        b.maybe("eliminatedPlayersText", _eliminatedPlayersText);
    }

    void loadLeadBoardData() override {
        constexpr double A_MINUTE = 60'000;
        if (EventParts::endOfTheRound(_event) - EventClock::now() < A_MINUTE)
            Contests::instance().getGroup(_event);
    }

    rt::Ref<UIBuilderUIElement> makeItem(const GSUserInfo& user) const override {
        GSUserInfo shown = user;
        if (isFinal()) shown.weekendLeagueInDangerZone = false;
        return rt::make<WeekendLeagueLeaderboardItem>(_event, shown);
    }
    void onHelp() override { rt::make<EventWeekendLeagueHelpPopup>()->displayPopUp(); }

    void updateUsers() override {
        PvpLeaderboardPopup::updateUsers();
        if (!_event.roundsModule || !latest().pvp) return;
        const int round = _event.roundsModule->currentRound();
        const GSGroupData& group = latest().pvp->group;
        const int leaving = group.disqualifyUsersAmount - group.dangerDisqualifyUsersAmount;
        if (_roundText) _roundText->setText(texts().getText("weekend_league_round_number", round + 1));
        if (_eliminatedPlayersText)
            _eliminatedPlayersText->setText(
                isFinal()      ? localized("weekend_league_help_6")
                : leaving == 1 ? localized("weekend_league_elimination_prompt_1")
                               : texts().getText("weekend_league_elimination_prompt", leaving));
        if (!_roundTimer) return;
        _countdown = EventParts::countDownTheRound(_event, *_roundTimer);
        if (isFinal()) on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] { closePopUp(); });
    }

    // The final sends nobody home. It pays by rank.
    bool isFinal() const {
        const auto& module = _event.roundsModule;
        return module && module->currentRound() + 1 == std::ssize(module->rounds);
    }

    rt::TextField *_roundText = nullptr, *_roundTimer = nullptr, *_eliminatedPlayersText = nullptr;
    rt::Ref<TextFieldTimerUtil> _countdown;
};

// Shows a prize that is already paid.
class WeekendLeagueRewardsPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "WeekendLeagueRewardsPopup";
    explicit WeekendLeagueRewardsPopup(const EventDef& event)
        : EventPopup(NAME, isOut(event) ? "weekend_league_rewards" : "weekend_league_final_rewards", event,
                     BackKey::Ignored) {}

private:
    static bool isOut(const EventDef& league) {
        return league.pvp && league.pvp->user && league.pvp->user->weekendLeagueDisqualified;
    }

    void init() override {
        constexpr float WIDTH = 450;
        EventPopup::init();
        const int rank = _event.pvp && _event.pvp->user ? _event.pvp->user->rank : 0;
        part<rt::TextField>(*_sprite, "positionText")
            .setText(localized("weekend_league_position").append(" ").append(std::to_string(rank + 1)));
        const auto result = EventRewardManager::finalResultOf(_event);  // lists packs, not their stickers
        showPrizes(part<rt::Container>(*_sprite, "rewardsContainer"),
                   result ? result->rewards : UnseenPrizes::goodsOf(_claim), WIDTH, 1.3f);
        buttonEvent("claimButton", [this] { onClaim(); });
    }

    void onClaim() {
        if (isClosing()) return;
        const rt::Ref<WeekendLeagueRewardsPopup> self(this);
        if (!isOut(_event))
            Progress::edit(_event.id, [](Progress& progress) { progress.shownCompleted = true; });
        closePopUp();
        FLPopUpManager::letThrough([this] { UnseenPrizes::show(_claim); });
        Contests::instance().ackReward(_event);
    }

    const std::string _claim = EventRewardManager::finalClaimOf(_event.id);
};

class WeekendLeagueCheckRewardsPopup : public ContestRewardsPopup {
public:
    static constexpr rt::Name NAME = "WeekendLeagueCheckRewardsPopup";
    explicit WeekendLeagueCheckRewardsPopup(const EventDef& event)
        : ContestRewardsPopup(event, "weekend_league_check_rewards_popup", NAME) {}

private:
    void setVisual() override {
        if (!_event.roundsModule) return;
        const EventRoundsModule& rounds = *_event.roundsModule;
        const int last = int(rounds.rounds.size()) - 1;
        for (int round = 0; round <= last && round < std::ssize(_rewardContainers); ++round) {
            if (auto* title =
                    _sprite->find<rt::TextField>(std::string("roundText").append(std::to_string(round))))
                title->setText(round == last ? localized("weekend_league_final_round")
                                             : texts().getText("weekend_league_round_number", round + 1));
            addRewards(_rewardContainers[std::size_t(round)], rounds.getRoundRewards(round));
        }
        addRewards(_sprite->find<rt::ScrollContainer>("rewardContainerWinner"),
                   rounds.getRoundRewards(last, 0, RoundDef::Outcome::Won));
    }
};

const PopupClasses::Entry ENTRIES[] = {
    {EventWeekendLeagueHelpPopup::NAME,
     [](const PopupContext& context) { return rt::make<EventWeekendLeagueHelpPopup>(context.eventId); }},
    {WeekendLeaguePreEventPopup::NAME, EventPopup::named<WeekendLeaguePreEventPopup>},
    {WeekendLeagueLeaderboardPopup::NAME, EventPopup::named<WeekendLeagueLeaderboardPopup>},
    {WeekendLeagueCheckRewardsPopup::NAME, EventPopup::named<WeekendLeagueCheckRewardsPopup>},
    {WeekendLeagueRewardsPopup::NAME, EventPopup::named<WeekendLeagueRewardsPopup>}};

}  // namespace
}  // namespace game
