#pragma once
#include "runtime/core/Object.h"
#include "services/bus/StartGameDef.h"

namespace game {

struct EventDef;

// Starts every level. "requestStartGame" needs a heart and opens the pre-level popup that fits the
// level and its live event; that popup's "startGame" brings up the level screen; "replayGame" asks again
// after a loss.
class MatchStarter : public rt::Object {
public:
    static constexpr rt::Name NAME = "MatchStarter";

    void init();

    // Makes it the player's current level. An event's map that is open closes, or it would claim the level.
    static void standBefore(int level);

    // The name of the popup class, for a request that names that event or none.
    static std::string choosePregamePopup(const LevelDef&, const EventDef*);
    static const EventDef* getActiveEvent();

private:
    void onRequestStartGame(const RequestStartGameDef&);
    void openPregamePopup(const RequestStartGameDef&);
    void onStartGame(const StartGameDef&);
    void onReplayLevel(const ReplayGameDef&);
};

// How a screen's level button asks for its level.
class DisplayPreGamePopupUI {
public:
    explicit DisplayPreGamePopupUI(int levelId) : _levelId(levelId) {}

    void displayPopup(std::function<void()> cancelCallback = nullptr);

    // Whether the end-of-content event opens in this level's place; eocType() is its type.
    bool checkEoCActive();
    bool eocActive() const { return _eocActive; }
    const std::string& eocType() const { return _eocType; }

private:
    int _levelId;
    bool _eocActive = false;
    std::string _eocType;
};

}  // namespace game
