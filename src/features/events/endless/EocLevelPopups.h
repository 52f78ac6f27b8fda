// The popups around a level of an event for players at the end of the map.
#pragma once
#include "features/events/EventDef.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "features/level/popups/classic/LevelCompletedBasePopup.h"
#include "features/level/popups/classic/LevelFailedBasePopup.h"
#include "features/level/popups/events/EventPlayLevelPopups.h"

namespace game {

// The base of the party's and the cup's popups before a level. Shows the event's goal, and what a win pays
// in the high rollers' event.
class EndOfContentPlayLevelPopup : public MiniMapEventPlayLevelPopup {
public:
    void onLeftBtnClick() override;

protected:
    using MiniMapEventPlayLevelPopup::MiniMapEventPlayLevelPopup;
    void bind(rt::Binder&) override;
    void init() override;
    rt::Action onPlayCallback(StartGameDef) const override;
    bool hasExpired() const { return !event() || event()->expired; }
    void leaveFlow() const;

private:
    rt::TextField *_goalText = nullptr, *_bubbleAmount = nullptr;
    rt::Image* _goalIcon = nullptr;
    ContainerButton* _highRollerBubble = nullptr;
};

class EocPlayLevelPopup : public EndOfContentPlayLevelPopup {
public:
    static constexpr rt::Name NAME = "EocPlayLevelPopup";
    EocPlayLevelPopup(LevelDef, RequestStartGameDef);

    void onExit() override;

private:
    void init() override;
};

class DizzyOffPlayLevelPopup : public EndOfContentPlayLevelPopup {
public:
    static constexpr rt::Name NAME = "DizzyOffPlayLevelPopup";
    DizzyOffPlayLevelPopup(LevelDef, RequestStartGameDef, std::string_view layoutName = {});

    void onExit() override;

private:
    void init() override;
};

// Shows what the level has earned for the event. While the event runs, more popups follow.
class EocLevelCompletedPopup : public LevelCompletedBasePopup {
public:
    static constexpr rt::Name NAME = "EocLevelCompletedPopup";
    EocLevelCompletedPopup(const EventDef&, LevelResult);

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    void onExit() override { closePopUp(); }

private:
    void bind(rt::Binder&) override;
    void init() override;
    void checkEvents() override;

    std::string _eventId;
    rt::TextField* _points = nullptr;
    rt::Image* _goalIcon = nullptr;
};

class EocLevelFailedPopup : public LevelFailedBasePopup {
public:
    static constexpr rt::Name NAME = "EocLevelFailedPopup";
    EocLevelFailedPopup(LevelDef level, std::string eventId)
        : LevelFailedBasePopup(std::move(level), std::move(eventId), NAME) {
        _backKey = BackKey::Closes;
    }

private:
    void init() override;
    void initCenterImage() override;
};

class EoCAreYouSurePopup : public AreYouSurePopup {
public:
    static constexpr rt::Name NAME = "EoCAreYouSurePopup";
    EoCAreYouSurePopup(const EventDef&, int levelId);

    static std::string pictureOf(const LevelDef&);  // if empty, the layout's own picture

private:
    void bind(rt::Binder&) override;
    void init() override;
    std::string atStake(const EventDef&) const;

    rt::TextField* _goalText = nullptr;
    rt::Image* _goalIcon = nullptr;
};

}  // namespace game
