// The player's team, below both teams' totals. After a win the new points fly to the team's total, and then
// the map opens.
#include "features/events/EventManager.h"
#include "features/events/contests/views/EventTeamScoreView.h"
#include "features/events/contests/views/LeaderboardList.h"
#include "features/events/contests/views/LeaderboardPopups.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/events/EventParts.h"
#include "features/social/pictures/MugshotManager.h"
#include "services/ServicesManager.h"
#include "services/bus/EventNotifications.h"
#include "services/sound/Sounds.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

class TVTRewardOverlay : public UIBuilderUIElement {
public:
    explicit TVTRewardOverlay(int points)
        : UIBuilderUIElement("TVTRewardOverlay", "event_team_vs_team_reward", Scaling::ToParent),
          _points(points) {}

private:
    void build() override {
        UIBuilderUIElement::build();
        part<rt::TextField>(*_sprite, "amountText").setText(amountText(_points));
    }

    int _points;
};

class EventTvTLearderboardPopup : public GSLeaderboardPopup {
public:
    static constexpr rt::Name NAME = "EventTvTLearderboardPopup";
    static constexpr double CUP_AFTER = 3.3, CUP_SECONDS = 0.75, COUNT_SECONDS = 0.2, NEXT_AFTER = 0.5;

    EventTvTLearderboardPopup(const EventDef& event, bool fromWin)
        : GSLeaderboardPopup(event, NAME, "team_event_leaderboard_popup"), _fromWin(fromWin) {}

    // After a win the finished level is behind this popup, so the back key also leads to the map.
    void closePopUpFromBackButton() override { _fromWin ? goOn() : closePopUp(); }

private:
    void ending() override {
        Singleton::service<MugshotManager>().removeAllTextures();
        GSLeaderboardPopup::ending();
    }
    void bind(rt::Binder& b) override {
        GSLeaderboardPopup::bind(b);
        b.need("scorePosition", _scorePosition);
        b.need("rewardPlaceHolder", _rewardPlaceHolder);
    }

    void loadLeadBoardData() override {
        const auto view = rt::make<EventTeamScoreView>(_event, EventTeamScoreView::Totals::Stay);
        _scoreView = view.get();
        view->fillPlace(*_scorePosition);
        _scorePosition->setTouchable(false);
        if (const std::size_t node = std::size_t(EventParts::nodeOf(_event)) - 1;
            _fromWin && node < _event.getGoals().size())
            _pointsOnTheWay = _event.getGoals()[node].rewards.empty()
                                  ? 0
                                  : _event.getGoals()[node].rewards.front().wholeAmount();
    }

    void init() override {
        GSLeaderboardPopup::init();
        _leaderBoardScroller->setOptions({.horizontal = false, .elasticEdges = false, .scrollBar = false});
        if (_timerText) {
            Singleton::eventManager().endTimer(*_timerText, _event.id);
            _countdown = EventParts::countDownTheRound(_event, *_timerText);
        }
        on(bus(), NotificationType::TVT_ROUND_END, [this] { closePopUpFromBackButton(); });
        if (!_fromWin) return;
        for (ContainerButton* close : {_button_close, _okButton})
            if (close) close->setVisible(false);
        after(CUP_AFTER, [this] { flyCup(); });
    }

    void onExit() override { _fromWin&& hasExpired() ? goOn() : closePopUp(); }

    rt::Ref<UIBuilderUIElement> makeItem(const GSUserInfo& user) const override {
        return rt::make<TeamLeaderboardItem>(_event, user);
    }

    void updateUsers() override {
        GSLeaderboardPopup::updateUsers();
        showTotals();
    }

    void showTotals() {
        if (const auto& teams = latest().tvt)
            _scoreView->changeScores(std::max(rt::Value(teams->ownScore()).toInt() - _pointsOnTheWay, 0),
                                     rt::Value(teams->rivalScore()).toInt());
    }

    void flyCup() {
        _rewardPlaceHolder->add<TVTRewardOverlay>(_pointsOnTheWay).alignPivot();
        tween(*_rewardPlaceHolder, CUP_SECONDS)
            .position(_scoreView->yourTeamBar->boundsIn(*_rewardPlaceHolder->parent()).center())
            .alpha(0.25f)
            .scale(0.1f)
            .ease(rt::ease::CubicIn)
            .then([this] { countUp(); });
    }

    void countUp() {
        _rewardPlaceHolder->setVisible(false);
        playSound(Sounds::SOUND_STAR_LEVELCOMPLETE_01);
        tween(COUNT_SECONDS).count(_pointsOnTheWay, 0, [this](double left) {
            _pointsOnTheWay = int(left);
            showTotals();
        });
        after(COUNT_SECONDS + NEXT_AFTER, [this] { goOn(); });
    }

    void goOn() {
        if (isClosing()) return;
        const rt::Ref<EventTvTLearderboardPopup> self(this);
        closePopUp();
        MinimapEventLevelFlowManager& flow = Singleton::eventManager().mapFlowOf(latest());
        if (hasExpired()) return flow.exitFlow();
        if (!flow.offerNextLap()) flow.makeMapPopup(latest())->displayPopUp();
    }

    const bool _fromWin;
    int _pointsOnTheWay = 0;  // already in the team's total, but still flying on the screen
    rt::Container *_scorePosition = nullptr, *_rewardPlaceHolder = nullptr;
    EventTeamScoreView* _scoreView = nullptr;
    rt::Ref<TextFieldTimerUtil> _countdown;
};

const PopupClasses::Entry ENTRY{
    EventTvTLearderboardPopup::NAME, [](const PopupContext& context) -> rt::Ref<BaseUIBuilderPopup> {
        const EventDef* event = EventPopup::eventOf(context);
        return event ? rt::make<EventTvTLearderboardPopup>(*event, context.subject == "fromWin") : nullptr;
    }};

}  // namespace
}  // namespace game
