// STAND-IN
// There are no friends to pass or invite, and no avatars to win.
#pragma once
#include "runtime/core/Object.h"

namespace game {

struct LevelDef;

class PassedFriendManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PassedFriendManager";
};

class AvatarsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AvatarsManager";
    bool enabled() const { return false; }
    void onLevelWin(const LevelDef&) {}
};

class InviteItemFactory : public rt::Object {
public:
    static constexpr rt::Name NAME = "InviteItemFactory";
};

}  // namespace game
