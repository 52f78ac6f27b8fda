#pragma once
#include "ui/popups/BaseUIBuilderPopup.h"

#include <array>

namespace rt {
class NineSlice;
struct Touch;
}  // namespace rt

namespace game {

class VignetteCharacter;

struct VignetteOptions {
    BaseUIBuilderPopup::BackKey backKey = BaseUIBuilderPopup::BackKey::Closes;
    BaseUIBuilderPopup::Modality modality = BaseUIBuilderPopup::Modality::Modal;
    bool reloadWorldAssets = false;  // on closing, loads the vignette pictures of the player's world again
};

// Plays one vignette, a screen for each tap. It is displayed at once, never queued.
class VignettePopup : public BaseUIBuilderPopup {
public:
    static constexpr rt::Name NAME = "VignettePopup";
    static constexpr std::string_view ENTER = "enter", EXIT = "exit", ENTER_EXIT = "enter_exit";
    static constexpr std::string_view DEFAULT_BG = "background_w1_1";

    VignettePopup(std::string_view key, rt::Action closed, VignetteOptions = {});

    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;

private:
    struct Side {
        std::string_view prefix;  // begins the names of this side's fields in "VignetteConfig"
        bool isRight;
        rt::Container *place = nullptr, *bubble = nullptr;
        rt::NineSlice* bubbleTexture = nullptr;
        rt::TextField* text = nullptr;
        VignetteCharacter* character = nullptr;

        rt::Value of(const rt::Value& row, std::string_view field) const;
        bool slides(const rt::Value& row, std::string_view way) const;
    };

    void bind(rt::Binder&) override;
    void init() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    rt::Ref<rt::DisplayObject> OverlayFactoryWithAlpha() override;

    void loadMissingPictures() const;
    std::string firstLayoutOf(const Side&) const;
    void install(Side&, const std::string& layoutName);
    void onTouch(const rt::Touch&, rt::Event&);
    void changeScreen(std::size_t next);
    void finishScreen(std::size_t index);
    void dress(Side&, const rt::Value& row);
    void showBubble(Side&, const rt::Value& row, double delay);

    std::vector<rt::Value> _screens;
    int _vignetteId;
    bool _reloadWorldAssets;
    std::size_t _current = 0;
    bool _busy = false;
    rt::Scope _playing{*this};

    std::array<Side, 2> _sides{Side{"leftcharacter", false}, Side{"rightcharacter", true}};
    rt::Image* _background = nullptr;
    rt::DisplayObject *_skipButton = nullptr, *_nextButton = nullptr;
};

}  // namespace game
