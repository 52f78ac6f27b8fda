#include "features/events/contests/views/EventTeamScoreView.h"

#include "features/events/EventManager.h"
#include "features/level/popups/events/EventParts.h"
#include "features/rewards/RewardElement.h"
#include "services/bus/CollectionNotifications.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/effects/particles/ParticleField.h"
#include "ui/popups/NamedPopups.h"

namespace game {

void EventTeamScoreView::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("leaderboardButton", leaderboardButton);
    b.need("yourTeamIcon", _yourTeamIcon);
    b.need("yourTeamBar", yourTeamBar);
    b.need("team01Score", _team01Score);
    b.need("team02Score", _team02Score);
    b.need("team01Crown", _team01Crown);
    b.need("team02Crown", _team02Crown);
    b.maybe("knot", _knot);
}

void EventTeamScoreView::build() {
    UIBuilderUIElement::build();
    if (!_event.tvt) return;
    _ropeWidth = yourTeamBar->width();
    dress(_event.tvt->groupId, _yourTeamIcon, yourTeamBar);
    for (int i = 0; const std::string& rival : _event.tvt->opponentsIds) {
        const std::string number = std::to_string(i++);
        dress(rival, _sprite->find<rt::Image>(std::string("rivalLogo_").append(number)),
              _sprite->find<rt::Image>(std::string("rivalBar_").append(number)));
    }
    tap(leaderboardButton,
        [this] { NamedPopups::display(_event.getClass("leaderboard"), {.eventId = _event.id}); });
    showTotalsOf(_event);
    if (_totals == Totals::Stay) return;
    on(bus(), NotificationType::GROUP_UPDATED, [this] {
        if (const EventDef* now = Singleton::eventManager().getConfiguredEvent(_event.id)) showTotalsOf(*now);
    });
}

// Red and blue have their own rope textures; any other colour tints the layout's texture.
void EventTeamScoreView::dress(std::string_view groupId, rt::Image* icon, rt::Image* bar) const {
    const EventDef::Team* team = EventParts::teamOf(_event, groupId);
    if (!team) return;
    if (icon && !team->icon.empty()) RewardElement::showIcon(*icon, team->icon);
    if (bar && (team->color == RED || team->color == BLUE))
        bar->setTexture(texture(team->color == RED ? "team_bar_red" : "team_bar_blue"),
                        rt::Image::Fit::KeepSize);
    else if (bar)
        bar->setTint(rt::Color(team->color.toInt(0xffffff)));
}

void EventTeamScoreView::fillPlace(rt::Container& place) {
    const rt::Rect box = place.localBounds();
    scaleToWidth(box.width);
    alignPivot();
    setPosition(box.center());
    place.addChild(rt::Ref<EventTeamScoreView>(this));
}

EventTeamScoreView::Color EventTeamScoreView::getPlayerColor() const {
    const EventDef::Team* team = EventParts::playersTeam(_event);
    return team && team->color == RED ? Color::Red : team && team->color == BLUE ? Color::Blue : Color::Other;
}

void EventTeamScoreView::showTotalsOf(const EventDef& event) {
    if (event.tvt)
        changeScores(rt::Value(event.tvt->ownScore()).toInt(), rt::Value(event.tvt->rivalScore()).toInt());
}

void EventTeamScoreView::changeScores(int userTeamScore, int opponentTeamScore) {
    constexpr float LEAST_SHARE = 0.3f;  // leaves room for the number
    _userScore = userTeamScore;
    _opponentScore = opponentTeamScore;
    _team01Score->setText(std::to_string(_userScore));
    _team02Score->setText(std::to_string(_opponentScore));
    _team01Crown->setVisible(getVisibleCrown() == Crown::Ours);
    _team02Crown->setVisible(getVisibleCrown() == Crown::Theirs);
    sparkleAlong(_team01Crown->visible() ? _team01Crown : _team02Crown->visible() ? _team02Crown : nullptr);

    const float both = float(_userScore) + float(_opponentScore);
    yourTeamBar->setWidth(
        _ropeWidth * (both > 0 ? std::clamp(float(_userScore) / both, LEAST_SHARE, 1 - LEAST_SHARE) : 0.5f));
    if (_knot) _knot->setX(yourTeamBar->bounds().x + yourTeamBar->width());
}

void EventTeamScoreView::sparkleAlong(const rt::DisplayObject* crown) {
    if (std::exchange(_sparkling, crown) == crown) return;
    if (_sparkles) std::exchange(_sparkles, nullptr)->dispose();
    if (!crown || !crown->parent()) return;
    _sparkles = &crown->parent()->add<ParticleField>();
    _sparkles->run(ParticleField::POPUP);
    const rt::Rect box = crown->bounds();
    Singleton::particleEffects().activatePresetLineEffects(
        *_sparkles, {box.x, box.center().y}, {box.x + box.width, box.center().y}, {"tVSt_crown"});
}

}  // namespace game
