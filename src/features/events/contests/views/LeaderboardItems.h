// The rows in the lists of contests. A row keeps a reference to its event, but only uses it in `build`.
#pragma once
#include "features/events/EventDef.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// One player: rank, portrait, name and score, if the layout has them. A tap turns the row over and shows the
// prize for the rank.
class GSLeaderboardItem : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "GSLeaderboardItem";
    struct Tier {
        std::string_view ribbon;
        rt::Color rankColor;
        std::string_view chest, title;
    };
    static constexpr Tier rankRibbons[] = {
        {"", 0, "reward_chest_3", "event_leaderboard_tier_platinum"},
        {"event13_ribbon_gold", 6641152, "reward_chest_2", "event_leaderboard_tier_gold"},
        {"event13_ribbon_silver", 4013373, "reward_chest_1", "event_leaderboard_tier_silver"},
        {"event13_ribbon_bronze", 6629632, "reward_chest_basic", "event_leaderboard_tier_bronze"}};
    static const Tier& tierAt(std::size_t index) {
        return rankRibbons[std::min(index, std::size(rankRibbons) - 1)];
    }

    GSLeaderboardItem(const EventDef&, GSUserInfo, std::string_view layoutName = "leaderboard_item");

    static void showPortrait(rt::Image&, const GSUserInfo&);
    static void showName(rt::TextField&, const GSUserInfo&);
    static bool wearsTheSubscribersFrame(const GSUserInfo&);
    static rt::Value legendTitleOf(std::string_view eventId);  // {header, title}, or absent

protected:
    void bind(rt::Binder&) override;
    void build() override;
    virtual int shownScore() const { return _user.score(); }
    virtual void showTier();
    virtual void applyVIPChanges();

    const EventDef& _event;
    const GSUserInfo _user;
    rt::Image *_itemBackground = nullptr, *_rewardChest = nullptr;
    rt::TextField *_playerName = nullptr, *_rank = nullptr;
    rt::DisplayObject* _ribbonFirst = nullptr;

private:
    static std::string nameOf(const GSUserInfo&);
    void showQuest();
    void showLegendTitle();
    void prepareRewardsFace();
    void showFace(const ContainerButton* face);

    rt::Image *_portrait = nullptr, *_ribbon = nullptr, *_icon = nullptr;
    rt::TextField *_score = nullptr, *_header = nullptr, *_title = nullptr;
    rt::DisplayObject *_itemBackgroundMe = nullptr, *_boostIcon = nullptr;
    std::array<rt::DisplayObject*, 3> _subscriberFrame{};
    ContainerButton *_playerInfoButton = nullptr, *_rewardsContainerButton = nullptr;
    rt::Container* _rewardsContainer = nullptr;
    Rewards _rewards;
};

// A row of a collection event, where every player starts with a score of 1.
class EventLeaderboardItem : public GSLeaderboardItem {
public:
    EventLeaderboardItem(const EventDef& event, GSUserInfo user)
        : GSLeaderboardItem(event, std::move(user)) {}

private:
    int shownScore() const override { return _user.currentVal; }
};

// A row of the league. It shows whether the player is safe, in danger or eliminated.
class WeekendLeagueLeaderboardItem : public GSLeaderboardItem {
public:
    WeekendLeagueLeaderboardItem(const EventDef&, const GSUserInfo&);

private:
    void showTier() override;
    void applyVIPChanges() override {}
};

// A row of a team's list. The best player has a chest and a shining medal.
class TeamLeaderboardItem : public GSLeaderboardItem {
public:
    TeamLeaderboardItem(const EventDef& event, GSUserInfo user, int myScore = 0)
        : GSLeaderboardItem(event, std::move(user), "team_event_leaderboard_ranking_item"),
          _myScore(myScore) {}

private:
    int shownScore() const override { return _myScore != 0 ? _myScore : _user.score(); }
    void showTier() override;
    void shine(rt::Container& badge);

    int _myScore;
};

}  // namespace game
