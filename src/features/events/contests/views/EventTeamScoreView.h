#pragma once
#include "features/events/EventDef.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class ParticleField;

// Both teams' totals on one rope, with a crown above the leading team. A tap opens the team's leaderboard.
class EventTeamScoreView : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "EventTeamScoreView";
    static constexpr std::string_view RED = "0xff0000", BLUE = "0x0000ff";
    enum class Totals { FollowTheGroup, Stay };
    enum class Color { Other, Red, Blue };
    enum class Crown { Nobody, Ours, Theirs };

    explicit EventTeamScoreView(const EventDef& event, Totals totals = Totals::FollowTheGroup)
        : UIBuilderUIElement(NAME, "team_vs_team_score", Scaling::ToParent), _event(event), _totals(totals) {}

    void changeScores(int userTeamScore, int opponentTeamScore);
    int userScore() const { return _userScore; }
    int opponentScore() const { return _opponentScore; }
    Color getPlayerColor() const;
    Crown getVisibleCrown() const {
        return _userScore == _opponentScore  ? Crown::Nobody
               : _userScore > _opponentScore ? Crown::Ours
                                             : Crown::Theirs;
    }
    void fillPlace(rt::Container& place);  // scales this view to the place's width, and centres it

    ContainerButton* leaderboardButton = nullptr;
    rt::Image* yourTeamBar = nullptr;

private:
    void bind(rt::Binder&) override;
    void build() override;
    void dress(std::string_view groupId, rt::Image* icon, rt::Image* bar) const;
    void showTotalsOf(const EventDef&);
    void sparkleAlong(const rt::DisplayObject* crown);

    const EventDef _event;
    Totals _totals;
    int _userScore = 0, _opponentScore = 0;
    float _ropeWidth = 0;
    rt::Image* _yourTeamIcon = nullptr;
    rt::TextField *_team01Score = nullptr, *_team02Score = nullptr;
    rt::DisplayObject *_team01Crown = nullptr, *_team02Crown = nullptr, *_knot = nullptr;
    const rt::DisplayObject* _sparkling = nullptr;
    ParticleField* _sparkles = nullptr;
};

}  // namespace game
