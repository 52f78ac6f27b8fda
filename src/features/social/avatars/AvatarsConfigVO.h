#pragma once
#include "services/config/BootstrapConfig.h"

namespace game {

// A portrait that the player can choose after reaching a goal for it, winning it as a prize, or buying it.
struct AvatarDef {
    int id = 0;            // its index in the configured list, kept in saves: only append to the list
    std::string avatarId;  // the name that prizes and purchases use
    std::string avatarName, avatarAsset;
    std::string goalType;  // see AvatarGoals.h
    double requiredGoalAmount = 0;
    std::string data;  // what is counted, for a goal that counts purchases or spending
    bool enabled = false;
    std::string textName, textDescription;  // text keys; "%v0" in the description is the amount

    static const rt::FieldList& fields();
};

struct AvatarsConfigVO {
    std::vector<AvatarDef> avatars;  // only the enabled avatars

    const AvatarDef* find(std::string_view avatarId) const;
    const AvatarDef* at(int id) const;

    static Config<AvatarsConfigVO> get();
    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

}  // namespace game
