#pragma once
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

class ParticleField;

// The base of nearly every popup. content/layouts/README.md shows how to write one.
class UIBuilderPopup : public BaseUIBuilderPopup {
public:
    static constexpr std::string_view POPUP_NAME_FAILED = "failed", POPUP_NAME_PREFAIL = "prefail";
    static constexpr std::string_view POPUP_NAME_LEADBOARD = "leaderboard";
    static constexpr std::string_view POPUP_NAME_LEADERBOARD_ITEM = "leaderboard_item";
    static constexpr std::string_view POPUP_NAME_LEADERBOARD_HELP = "leaderboard_help";

    // A live event or a hard level may replace the layout of a level popup ("prelevel", "complete", "failed",
    // ...). Returns the name of the new layout, if there is one. -1: the player's current level.
    static std::optional<std::string> checkModifiedLayout(std::string_view popupName, int levelId = -1);

protected:
    using BaseUIBuilderPopup::BaseUIBuilderPopup;

    void bind(rt::Binder&) override;
    ParticleField& addParticleField();  // covers the whole layout, in its units
    void buttonEvent(std::string_view child, rt::Action action) {
        tap(&part(*_sprite, child), std::move(action));
    }

    // A layout may have a background for each level mode, and a second one that is added in hard levels.
    struct ModeBackgrounds {
        rt::Container* quadSprite = nullptr;  // the frame, tinted by the theme; null: no backgrounds
        rt::Container* zelvinMode = nullptr;
        rt::Container* orderFulfillmentMode = nullptr;  // also the default
        rt::Container* vessaMode = nullptr;
        rt::Container* bossMode = nullptr;
        rt::Container* quillonMode = nullptr;
        rt::Container* krzdMode = nullptr;
        rt::Container* bibboMode = nullptr;
    };
    ModeBackgrounds _backgrounds, _hardBackgrounds;
    ParticleField* _particleField = nullptr;
};

}  // namespace game
