// STAND-IN
// The least that the contests show of their players: a row, two teams' scores, three tabs and a plain list.
#pragma once
#include "features/events/popups/EventPopup.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

class LeaderboardItem : public UIBuilderUIElement {
public:
    explicit LeaderboardItem(Contestant who)
        : UIBuilderUIElement("LeaderboardItem", "leaderboard_item", Scaling::ToParent), _who(std::move(who)) {
    }

    struct Tier {
        const char *ribbon, *chest;
        rt::Color rankColor;
    };
    static constexpr Tier TIERS[] = {{"event13_ribbon_gold", "reward_chest_3", 0x7a3606},
                                     {"event13_ribbon_silver", "reward_chest_2", 0x2a3a78},
                                     {"event13_ribbon_bronze", "reward_chest_1", 0x5c2408}};
    static void showPortrait(rt::Image&, const Contestant&);

private:
    void build() override;
    Contestant _who;
};
using TeamLeaderboardItem = LeaderboardItem;

class EventTeamScoreView : public UIBuilderUIElement {
public:
    EventTeamScoreView(double ours, double theirs)
        : UIBuilderUIElement("EventTeamScoreView", "team_vs_team_score", Scaling::ToParent), _scores{ours,
                                                                                                     theirs} {
    }

private:
    void build() override;
    std::array<double, 2> _scores;
};

class LeaderboardHudElement : public UIBuilderUIElement {
public:
    explicit LeaderboardHudElement(std::array<std::function<void()>, 3> tabs)
        : UIBuilderUIElement("LeaderboardHudElement", "event_dizzyOff_hud_element", Scaling::ToParent),
          _tabs(std::move(tabs)) {}

private:
    void build() override;
    std::array<std::function<void()>, 3> _tabs;
};

class GSLeaderboardPopup : public EventPopup {
protected:
    GSLeaderboardPopup(rt::Name popupName, const EventDef& event)
        : EventPopup(popupName, "event13_leaderboard_ranking_list", event, BackKey::Closes) {}
    void init() override;
    virtual std::vector<Contestant> getUsers() const = 0;
    virtual std::optional<Contestant> getUser() const = 0;
};

}  // namespace game
