/*
 * Holds a copy of one level and draws it as a single picture that fills the screen. The back key
 * is not handled directly but turned into an EXIT_GAME notice on the shared dispatcher.
 */
#pragma once
#include "app/NotificationType.h"
#include "app/Singleton.h"
#include "runtime/controls/Screen.h"
#include "standin/developer/LevelPicture.h"

namespace game {

// Shows its level as a picture; the back key leads home.
class GameMainScreen : public rt::Screen {
public:
    explicit GameMainScreen(LevelDef level) : _level(std::move(level)) {}

    void startLevel(const LevelDef& level, bool /*replay*/) {
        _level = level;
        invalidate();
    }

private:
    void initialize() override {
        on(Singleton::notificationDispatcher(), NotificationType::ANDROID_BACK_PRESSED,
           [] { Singleton::notificationDispatcher().send(NotificationType::EXIT_GAME); });
    }
    void layout(rt::Size box) override {
        // Every layout builds the picture anew from _level, so the old one has to go first or the
        // pictures would pile up.
        removeChildren();
        add<LevelPicture>(_level).fitInto(rt::Rect::of(box).inflated(-16));
    }

    LevelDef _level;
};

}  // namespace game
