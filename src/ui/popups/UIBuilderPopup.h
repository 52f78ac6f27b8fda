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

    // Returns the layout with which a live event or a hard level replaces a level popup's own ("prelevel",
    // "complete", "failed", ...), if there is one. Without `levelId` it is for the player's current level.
    static std::optional<std::string> checkModifiedLayout(std::string_view popupName, int levelId = -1);

protected:
    using BaseUIBuilderPopup::BaseUIBuilderPopup;

    void bind(rt::Binder&) override;
    ParticleField& addParticleField();  // covers the whole layout, in its units
    void buttonEvent(std::string_view child, rt::Action action) {
        tap(&part(*_sprite, child), std::move(action));
    }

    // The backgrounds for the level modes that a layout may have. Those for hard levels are shown in
    // addition.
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
