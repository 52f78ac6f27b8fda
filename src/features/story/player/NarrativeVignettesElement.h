#pragma once
#include "features/story/model/NarrativeScene.h"
#include "features/story/vignettes/VignetteCharacter.h"

#include <array>

namespace game {

class NarrativeVignettes;

// The stage: two characters, their bubbles and the backdrop, updated for each part.
class NarrativeVignettesElement : public UIBuilderUIElement {
public:
    // The controller and the image live at least as long as this element.
    NarrativeVignettesElement(const NarrativeVignettes& controller, rt::Image& background)
        : UIBuilderUIElement("NarrativeVignettesElement", "narrative_vignettes_screen", Scaling::ToParent),
          _controller(controller), _background(background) {}

    void nextTransition(VignetteCharacter::Voice);
    void hideCharacters();

private:
    struct Side {
        NarrativeScene::Property layout, head, body, dialogue;
        float direction;  // towards the edge from which this side enters
        rt::Container* place = nullptr;
        rt::DisplayObject* bubble = nullptr;
        rt::TextField* text = nullptr;
        VignetteCharacter* character = nullptr;
        VignetteCharacter* replaced = nullptr;  // leaves the stage during this part
        bool shown = false;
    };

    void bind(rt::Binder&) override;
    void build() override;
    NarrativePart::Text inForce(NarrativeScene::Property) const;
    void cast(Side&);
    void dressAndMove(Side&);
    void showBackground();
    void speak(Side& speaker, Side& listener, std::string_view key, VignetteCharacter::Voice);
    void slideIn(const Side&, VignetteCharacter&);
    void slideOut(const Side&, VignetteCharacter&);
    void shrinkAway(const Side&);

    const NarrativeVignettes& _controller;
    rt::Image& _background;
    using Scene = NarrativeScene;
    std::array<Side, 2> _sides{Side{Scene::LEFT_CHARACTER_LAYOUT, Scene::LEFT_CHARACTER_HEAD,
                                    Scene::LEFT_CHARACTER_BODY, Scene::LEFT_CHARACTER_DIALOGUE, -1},
                               Side{Scene::RIGHT_CHARACTER_LAYOUT, Scene::RIGHT_CHARACTER_HEAD,
                                    Scene::RIGHT_CHARACTER_BODY, Scene::RIGHT_CHARACTER_DIALOGUE, 1}};
    float _bubbleScale = 1;
};

}  // namespace game
