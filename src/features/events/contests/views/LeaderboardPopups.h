// The leaderboard popups. While one is open, "groupUpdated" updates its list.
#pragma once
#include "features/events/contests/views/LeaderboardItems.h"
#include "features/events/popups/EventPopup.h"

namespace game {

class LeaderboardList;

// The leaderboard of a collection event, and the base of the other leaderboard popups.
class EventLeaderboardPopup : public EventPopup {
public:
    static constexpr rt::Name NAME = "EventLeaderboardPopup";
    explicit EventLeaderboardPopup(const EventDef& event, rt::Name popupName = NAME,
                                   std::string_view layoutName = "event13_leaderboard_ranking_list")
        : EventPopup(popupName, event.layoutOf(POPUP_NAME_LEADBOARD, layoutName), event, BackKey::Closes) {}

protected:
    void bind(rt::Binder&) override;
    void init() override;
    virtual void loadLeadBoardData();
    virtual GSUsers getUsers() const;
    virtual rt::Ref<UIBuilderUIElement> makeItem(const GSUserInfo&) const;
    virtual void updateUsers();
    virtual void onHelp() { showHelp(); }
    const EventDef& latest() const;  // with the current standings

    LeaderboardList* _leaderBoardScroller = nullptr;
    ContainerButton *_button_close = nullptr, *_okButton = nullptr;

private:
    void showPodium(const GSUsers&);
    bool isAmongTownsfolk(const GSUsers&) const;

    rt::DisplayObject *_list = nullptr, *_townsfolkNote = nullptr;
    rt::Container* _podium = nullptr;
    rt::TextField* _title = nullptr;
    rt::Image* _icon = nullptr;
    ContainerButton *_helpButton = nullptr, *_rankButton = nullptr, *_prizesButton = nullptr;
};

// Shows a list from the server. If the player is not in it, their row is added at the end.
class GSLeaderboardPopup : public EventLeaderboardPopup {
protected:
    GSLeaderboardPopup(const EventDef& event, rt::Name popupName,
                       std::string_view layoutName = "event13_leaderboard_ranking_list")
        : EventLeaderboardPopup(event, popupName, layoutName) {}

    void loadLeadBoardData() override {}
    GSUsers getUsers() const override;
    rt::Ref<UIBuilderUIElement> makeItem(const GSUserInfo& user) const override {
        return rt::make<GSLeaderboardItem>(_event, user);
    }
};

class PvpLeaderboardPopup : public GSLeaderboardPopup {
public:
    static constexpr rt::Name NAME = "PvpLeaderboardPopup";
    explicit PvpLeaderboardPopup(const EventDef& event, rt::Name popupName = NAME,
                                 std::string_view layoutName = "event13_leaderboard_ranking_list")
        : GSLeaderboardPopup(event, popupName, layoutName) {}

protected:
    void loadLeadBoardData() override;
    void onHelp() override;
};

}  // namespace game
