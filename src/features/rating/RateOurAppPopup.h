#pragma once
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// The older prompt: Orlo asks whether the player likes the game, and then for a rating.
class RateOurAppPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RateOurAppPopup";
    RateOurAppPopup() : UIBuilderPopup(NAME, "rate_app") {}

private:
    enum class Mood { Pleased, Disappointed };

    void bind(rt::Binder&) override;
    void init() override;
    void say(Mood, const char* speech, const char* no, const char* yes);
    void askForRating(Mood, const char* speech);
    void rate();

    bool _askedForRating = false;
    rt::TextField *_speech = nullptr, *_noText = nullptr, *_yesText = nullptr;
    ContainerButton *_noButton = nullptr, *_yesButton = nullptr;
    rt::DisplayObject *_goodOrlo = nullptr, *_badOrlo = nullptr;
};

}  // namespace game
