#pragma once
#include "features/level/popups/shared/LevelPopup.h"

namespace game {

struct EventDef;

// What the older popups around a level share: the mode's picture and background, and the marks of a hard
// level. Their layouts differ, so every part here may be missing.
class ClassicLevelPopup : public LevelPopup {
protected:
    enum class Moment { Pregame, Win, Lose };
    static constexpr float HARD_LEVEL_SHIFT = 30;

    ClassicLevelPopup(rt::Name popupName, std::string_view layoutName, LevelDef level)
        : LevelPopup(popupName, layoutName, std::move(level), BackKey::Ignored) {}

    void bind(rt::Binder&) override;
    void showModePicture(Moment);
    bool setBackground();  // false if the layout has none
    void dressGoals(rt::Container* pieceContainer);
    void showHardMarks(bool wheelBanner);  // shows none while the hard levels' wheel is switched off
    void startEventTimer(const EventDef*, rt::TextField*);
    static bool hardLevelsSpin();
    static std::string titleOf(int levelNumber);

    rt::Image* _image = nullptr;
    rt::DisplayObject *_hard_icon = nullptr, *_superhard_icon = nullptr, *_spin_banner = nullptr;

private:
    rt::Container* ModeBackgrounds::*backgroundOfTheMode() const;

    rt::DisplayObject* _prize_notify_container = nullptr;
};

}  // namespace game
