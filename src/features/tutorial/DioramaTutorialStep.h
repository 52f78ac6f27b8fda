#pragma once

#include "features/tutorial/Borrowed.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

struct TutorialConstants {
    static constexpr std::string_view CHARACTER_LAYOUT = "diorama_ftue_orlo",
                                      TOOLTIP_LAYOUT = "diorama_tooltips";
};

// One page: the pictures that make up the figure, and the key of its text.
struct TutorialPart {
    std::vector<std::string> tutorialImages;
    std::string tutorialText;

    void turnOn(rt::Container& tutorialContainer, rt::TextField&) const;
    void turnOff(rt::Container& tutorialContainer) const;
};

// A figure slides in and talks, page after page, perhaps about one object that is lifted above the dimming.
// However the popup is closed, that object is put back first and `onFinishStep` runs last.
class DioramaTutorialStep : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "TutorialStep";
    static constexpr std::string_view CANVAS = "Canvas", HIGHLIGHTED = "_highlighted";

    struct Script {
        std::vector<TutorialPart> parts;
        std::string_view layout = TutorialConstants::CHARACTER_LAYOUT;
        std::string objectToHighlight;
        std::string touchableObject{CANVAS};  // a tap on it turns the page; CANVAS: any tap does
        std::optional<TutorialHand::Data> animatedHandData;
    };
    enum class Show { Queued, AtOnce };

    DioramaTutorialStep(Script, rt::Action onFinishStep);
    void execute(Show = Show::Queued);
    void closePopUp(rt::Action closed = nullptr, TweenMotion = nullptr) override;
    bool ready() const { return _ready; }  // a tap turns the page now

private:
    void bind(rt::Binder&) override;
    void postInit() override;
    void highlight();
    void expandBubble();
    void shrinkBubble();
    void nextPage();
    bool tapsAnywhere() const { return _script.touchableObject == CANVAS; }
    float offStage() const;

    Script _script;
    std::size_t _page = 0;
    bool _ready = false;
    rt::Container *_tutorialContainer = nullptr, *_speechBubble = nullptr, *_canvas = nullptr;
    rt::TextField *_tutorialText = nullptr, *_tapToContinue = nullptr;
    Borrowed* _highlighted = nullptr;
    TutorialHand* _hand = nullptr;
};

}  // namespace game
