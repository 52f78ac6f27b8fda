// The popups that code and documents open by the name of their class. Each registers in its own .cpp:
//
//     const PopupClasses::Entry ENTRY{OOMRevampPopup::NAME, [](const PopupContext& context) {
//         return rt::make<OOMRevampPopup>(LevelPopup::levelOf(context));
//     }};
#pragma once
#include "data/ClassRegistry.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

// What the opener tells a popup, which uses only some of it. The popup must check that the event and the goal
// still exist.
struct PopupContext {
    std::string eventId;
    std::string goalId;
    int levelId = -1;          // -1: the player's current level
    int score = 0, stars = 0;  // of a level that was just won
    bool replay = false;
    std::function<void()> onConfirm;  // play, claim, yes
    std::function<void()> onCancel;
    std::string subject;  // what else it is about: an avatar, a collectible, a section, a variant
    int amount = 0;
};

using PopupClasses = rt::ClassRegistry<rt::Ref<BaseUIBuilderPopup>(const PopupContext&)>;

// Returns null for an unknown name, and logs it.
rt::Ref<BaseUIBuilderPopup> makePopupNamed(std::string_view className, const PopupContext& = {});

}  // namespace game
