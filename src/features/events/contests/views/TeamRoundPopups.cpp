// A team round from its beginning to its prize: the wait, the pick of a card, and the result.
#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "features/events/contests/TeamVsTeamFlowManager.h"
#include "features/events/contests/views/EventTeamScoreView.h"
#include "features/events/contests/views/LeaderboardItems.h"
#include "features/events/popups/EventPopup.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/RewardElement.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/ServerTimeManager.h"
#include "services/sound/Sounds.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

// Two cards, face down. The server has already chosen the team, and both cards show it.
class EventTeamPickPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTeamPickPopup";
    explicit EventTeamPickPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("pick", "team_event_pick_popup"), event, BackKey::Ignored) {}

private:
    static constexpr double MOVE_SECONDS = 0.5, SHOWN_SECONDS = 2;

    void bind(rt::Binder& b) override {
        EventPopup::bind(b);
        b.need("team01_button", _cards[0]);
        b.need("team02_button", _cards[1]);
        b.need("quad", _quad);
        b.need("cardPosition", _cardPosition);
        b.maybe("teamName", _teamName);
    }

    void init() override {
        EventPopup::init();
        addParticleField();
        _quad->setAlpha(0);
        _quad->setTouchable(false);
        for (std::size_t i = 0; i < _cards.size(); ++i) _picking.tap(_cards[i], [this, i] { pick(i); });
        UserEventProgressVO::edit(_event.id,
                                  [](UserEventProgressVO& progress) { progress.teamPicked = true; });
    }

    void pick(std::size_t card) {
        _picking.end();
        _cards[1 - card]->setVisible(false);
        _cards[card]->setTouchable(false);
        tween(*_quad, 0.8).alpha(0.8f);
        tween(*_cards[card], MOVE_SECONDS).position(_cardPosition->position()).scale(1.1f).rotation(0);
        after(MOVE_SECONDS, [this, card] {
            _cards[card]->setVisible(false);
            reveal();
        });
    }

    void reveal() {
        if (const EventDef::Team* team = EventParts::playersTeam(_event)) {
            auto& banner = _cardPosition->add<rt::Image>(texture(team->icon));
            banner.alignPivot();
            tween(banner, MOVE_SECONDS).from(rt::Property::ScaleX, 0);
            if (_teamName)
                _teamName->setText(localized(std::string("event_team_joined_").append(team->teamHook)));
            Singleton::trackingManager().teamPicked(_event, team->teamHook,
                                                    TeamVsTeamFlowManager::tracked(_event));
        }
        playSound(Sounds::SOUND_STAR_LEVELCOMPLETE_01);
        Singleton::particleEffects().executePresetEffects(*_particleField, _cardPosition->position(),
                                                          {"tVSt_card_particlesR", "tVSt_card_particlesL",
                                                           "tVSt_card_particlesMid", "tVSt_card_top",
                                                           "tVSt_card_bottom"},
                                                          0.05);
        after(SHOWN_SECONDS, [this] {
            closeThen([id = _event.id, vignette = _event.startVignette] {
                afterVignette(vignette, [id] { openMap(id); });
            });
        });
    }

    std::array<ContainerButton*, 2> _cards{};
    rt::DisplayObject* _quad = nullptr;
    rt::Container* _cardPosition = nullptr;
    rt::TextField* _teamName = nullptr;
    rt::Scope _picking{*this};
};

class EventTeamRoundStartPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTeamRoundStartPopup";
    explicit EventTeamRoundStartPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("round_start", "team_event_round_start_popup"), event,
                     BackKey::Closes) {}

    void closePopUpFromBackButton() override { onPlay(); }

private:
    void init() override {
        EventPopup::init();
        if (_timerText) Singleton::eventManager().endTimer(*_timerText, _event.id);
        for (const char* button : {"button_close", "button_next"}) buttonEvent(button, [this] { onPlay(); });
        showTheWait();
    }

    double bufferEnd() const {
        return _event.roundsModule
                   ? _event.roundsModule->getRoundBufferEndTime(_event.roundsModule->currentRound())
                   : 0;
    }
    bool isInBuffer() const { return EventClock::now() < bufferEnd(); }

    void showTheWait() {
        const bool waits = isInBuffer();
        for (const char* name : {"startDescription", "button_wait"}) part(*_sprite, name).setVisible(waits);
        for (const char* name : {"inProgressDescription", "button_next"})
            part(*_sprite, name).setVisible(!waits);
        _countdown = rt::make<TextFieldTimerUtil>(
            rt::Milliseconds(waits ? bufferEnd() : EventParts::endOfTheRound(_event)),
            Singleton::serverTimeManager());
        if (_timerText) _countdown->addTextField(*_timerText);
        on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this, waits] {
            after(0, [this, waits] { waits && !hasExpired() ? showTheWait() : closePopUp(); });
        });
    }

    void onPlay() {
        if (isClosing()) return;
        const rt::Ref<EventTeamRoundStartPopup> self(this);
        closePopUp();
        if (_event.progress().teamPicked && Singleton::eventManager().isRoundValid(_event))
            return openMap(_event.id);
        if (isInBuffer()) return;
        FLPopUpManager::clearQueue();
        rt::make<EventTeamPickPopup>(_event)->pushToQueue();
    }

    rt::Ref<TextFieldTimerUtil> _countdown;
};

// Waits for the server to close the round, and then for the new group, at most ten seconds each.
class EventTeamTimesUpPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventTeamTimesUpPopup";
    static constexpr double TIME_OUT = 10;
    explicit EventTeamTimesUpPopup(const EventDef& event)
        : EventPopup(NAME, event.layoutOf("timesup", "team_event_timesup_popup"), event, BackKey::Ignored) {}

    void onExit() override {
        if (isClosing()) return;
        if (_flow->hasRewardsToShow()) {
            FLPopUpManager::clearQueue();
            _flow->showRewards();
        }
        closePopUp();
    }

private:
    void build() override {
        EventPopup::build();
        _flow = rt::Ref(&Singleton::eventManager().teamVsTeamFlowManager(_event));
        _flow->timesUpShown = true;
    }
    void ending() override {
        _flow->timesUpShown = false;
        EventPopup::ending();
    }

    void bind(rt::Binder& b) override {
        EventPopup::bind(b);
        b.need("playButton", _playButton);
        b.need("textButton", _textButton);
        b.need("item", _item);
        b.need("team_vs_team_score", _team_vs_team_score);
        b.need("loadingOverlay", _loadingOverlay);
        b.maybe("result", _result);
    }

    void init() override {
        EventPopup::init();
        addParticleField();
        showResult(false);
        tap(_playButton, [this] { onExit(); });
        waitFor(
            NotificationType::REWARDS_CLAIM_CONFIRMATION, [this] { _flow->closeRound(); },
            [this] { onClaimed(); }, [this] { giveUp(); });
    }

    void waitFor(const rt::Message<AboutEvent>& news, const std::function<void()>& ask,
                 std::function<void()> then, std::function<void()> otherwise) {
        _waiting.end();
        _waiting.on(bus(), news, [this, then](const AboutEvent& about) {
            if (about.id == _event.id) then();
        });
        _waiting.after(TIME_OUT, std::move(otherwise));
        _waiting.every(1, ask);
        ask();
    }

    void giveUp() {
        _waiting.end();
        rt::make<GenericPopup>(localized("no_internet_connection_title"), localized("event_generic_goonline"),
                               localized("connect_button_label"))
            ->insertFirstInQueue();
        closePopUp();
    }

    void onClaimed() {
        const EventDef* ended = Singleton::eventManager().getConfiguredEvent(_event.id);
        if (!ended || !ended->tvt) return onExit();
        const auto view = rt::make<EventTeamScoreView>(*ended, EventTeamScoreView::Totals::Stay);
        view->fillPlace(*_team_vs_team_score);
        view->leaderboardButton->setTouchable(false);
        _scoreView = view.get();
        _item->add<TeamLeaderboardItem>(*ended, ended->tvt->user.value_or(GSUserInfo())).alignPivot();
        _textButton->setText(
            localized(_flow->hasRewardsToShow() ? "event_team_reward" : "event_generic_next"));
        if (_result)
            part<rt::TextField>(*_result, "verdict")
                .setText(localized(ended->tvt->isWinning() ? "event_team_won" : "event_team_lost"));

        _flow->resetValuesForNewRound();
        const auto celebrate = [this] { onNewGroup(); };
        waitFor(
            NotificationType::NEW_GROUP_OBTAINED, [this] { Contests::instance().getGroup(_event); },
            celebrate, celebrate);
    }

    void onNewGroup() {
        _waiting.end();
        showResult(true);
        using View = EventTeamScoreView;
        if (_scoreView->getPlayerColor() == View::Color::Other ||
            _scoreView->getVisibleCrown() == View::Crown::Nobody)
            return;
        const bool weLead = _scoreView->getVisibleCrown() == View::Crown::Ours;
        const bool isRed = (_scoreView->getPlayerColor() == View::Color::Red) == weLead;
        const std::string preset =
            std::string(isRed ? "confettiRed_" : "confettiBlue_").append(weLead ? "L" : "R");
        const rt::Rect frame = _sprite->localBounds();
        for (const auto& [burst, delay] : {std::pair{"1", 1.0}, std::pair{"2", 7.0}})
            Singleton::particleEffects().executePresetEffects(*_particleField,
                                                              {weLead ? 0 : frame.width, frame.height / 2},
                                                              {rt::Name::of(preset + burst)}, delay);
    }

    void showResult(bool isIn) {
        _loadingOverlay->setVisible(!isIn);
        for (rt::DisplayObject* result :
             std::initializer_list<rt::DisplayObject*>{_item, _team_vs_team_score, _playButton, _result})
            if (result) result->setVisible(isIn);
    }

    rt::Ref<TeamVsTeamFlowManager> _flow;
    ContainerButton* _playButton = nullptr;
    rt::TextField* _textButton = nullptr;
    rt::Container *_item = nullptr, *_team_vs_team_score = nullptr, *_result = nullptr;
    rt::DisplayObject* _loadingOverlay = nullptr;
    EventTeamScoreView* _scoreView = nullptr;
    rt::Scope _waiting{*this};
};

const PopupClasses::Entry ENTRIES[] = {
    {EventTeamPickPopup::NAME, EventPopup::named<EventTeamPickPopup>},
    {EventTeamRoundStartPopup::NAME, EventPopup::named<EventTeamRoundStartPopup>},
    {EventTeamTimesUpPopup::NAME, EventPopup::named<EventTeamTimesUpPopup>}};

}  // namespace
}  // namespace game
