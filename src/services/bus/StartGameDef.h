// The data of "requestStartGame", "startGame" and "replayGame".
#pragma once
#include "board/definitions/LevelDef.h"

#include <functional>
#include <optional>

namespace game {

struct RequestStartGameDef {
    std::string eventId;  // empty: the active event, if there is one
    bool replay = false;
    std::function<void()> playCallback;
    std::function<void()> cancelCallback;
    bool canBeClosed = true;

    static const rt::FieldList& fields();
};

struct StartGameDef {
    std::optional<LevelDef> levelDef;  // if empty, the player's current level
    bool replay = false;

    static const rt::FieldList& fields();
};

struct ReplayGameDef {
    std::function<void()> playCallback;
    std::function<void()> cancelCallback;

    static const rt::FieldList& fields();
};

}  // namespace game
