// The popups before a level on an event's own map.
#pragma once
#include "features/level/popups/classic/BasePlayLevelPopup.h"

namespace game {

// For a level of a trail or of the Firefly Jar.
class MiniMapEventPlayLevelPopup : public BasePlayLevelPopup {
public:
    static constexpr rt::Name NAME = "MiniMapEventPlayLevelPopup";
    // If the request names no event, the popup uses the one whose map is being played.
    explicit MiniMapEventPlayLevelPopup(LevelDef, RequestStartGameDef = {}, std::string_view layoutName = {},
                                        rt::Name popupName = NAME);

    void onLeftBtnClick() override;
    void onExit() override;
    void closePopUpFromBackButton() override { onExit(); }

protected:
    static std::string layoutOr(std::string_view usual);  // the event's or hard level's layout, else `usual`

    void bind(rt::Binder&) override;
    void init() override;
    virtual void checkEvents();
    rt::Action onPlayCallback(StartGameDef) const override;

    rt::TextField* _timerText = nullptr;

private:
    ContainerButton* _helpButton = nullptr;
    rt::DisplayObject* _window = nullptr;  // hidden if the event has a picture for this popup
};

// For a level that scores for the player's team. Closes when the event's round ends.
class TeamVsTeamPlayLevelPopup : public MiniMapEventPlayLevelPopup {
public:
    static constexpr rt::Name NAME = "TeamVsTeamPlayLevelPopup";
    explicit TeamVsTeamPlayLevelPopup(LevelDef level, RequestStartGameDef request = {})
        : MiniMapEventPlayLevelPopup(std::move(level), std::move(request),
                                     layoutOr("team_event_pregame_popup"), NAME) {}

    void onLeftBtnClick() override;
    void onExit() override { closeQuietly(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    rt::Action onPlayCallback(StartGameDef) const override;

    rt::TextField *_teamTitle = nullptr, *_teamScore = nullptr;
    rt::Image* _teamImage = nullptr;
};

// For the level of a market stall. If the rival owns the stall, the popup also shows the rival.
class TerritoryPlayLevelPopup : public BasePlayLevelPopup {
public:
    static constexpr rt::Name NAME = "TerritoryPlayLevelPopup";
    TerritoryPlayLevelPopup(LevelDef, RequestStartGameDef);

    void onLeftBtnClick() override;
    void onExit() override;
    void closePopUpFromBackButton() override;

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showRival(const EventDef&);
    void leaveOutTheBanner();

    rt::TextField *_timerText = nullptr, *_descriptionText = nullptr;
    rt::Container* _spidersContainer = nullptr;
    rt::DisplayObject *_infoBanner = nullptr, *_hardIcon = nullptr;
    rt::DisplayObject *_background = nullptr, *_backgroundDecor = nullptr;
    rt::DisplayObject *_regularNubbleyImage = nullptr, *_hardNubbleyImage = nullptr;
};

}  // namespace game
