#pragma once
#include "runtime/core/Object.h"
#include "services/bus/StartGameDef.h"

namespace game {

struct EventDef;

// Starts every level. If the player has a heart, or the level costs keys, "requestStartGame" opens the
// pre-level popup that fits the level and its live event. That popup sends "startGame", which opens the level
// screen. "replayGame" requests the level again after a loss.
class MatchStarter : public rt::Object {
public:
    static constexpr rt::Name NAME = "MatchStarter";

    void init();

    // Makes this the player's current level. Closes an event's open map first: otherwise the game would take
    // the level for one on that map.
    static void standBefore(int level);

    // The class name of the popup before a level; the event may be null.
    static std::string choosePregamePopup(const LevelDef&, const EventDef*);
    static const EventDef* getActiveEvent();

private:
    void onRequestStartGame(const RequestStartGameDef&);
    void openPregamePopup(const RequestStartGameDef&);
    void onStartGame(const StartGameDef&);
    void onReplayLevel(const ReplayGameDef&);
};

// Starts a level from the level button of a screen.
class DisplayPreGamePopupUI {
public:
    explicit DisplayPreGamePopupUI(int levelId) : _levelId(levelId) {}

    void displayPopup(std::function<void()> cancelCallback = nullptr);

    // Checks whether the end-of-content event replaces this level; if so, eocType() is its type.
    bool checkEoCActive();
    bool eocActive() const { return _eocActive; }
    const std::string& eocType() const { return _eocType; }

private:
    int _levelId;
    bool _eocActive = false;
    std::string _eocType;
};

}  // namespace game
