// A character of a story scene or a vignette, facing right
//
// A scene names one picture for the head and one for the body. The picture "orlo_head_glad" appears in the
// layout's image "head_glad", or in "head" if there is no such image. The same goes for the body.
//
// If the layout contains a StoryActor, the actor is the whole figure: "orlo_head_glad" only sets its mood to
// "glad", and the picture for the body is an object in its hand.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class StoryActor;

class VignetteCharacter : public UIBuilderUIElement {
public:
    explicit VignetteCharacter(std::string_view layoutName)
        : UIBuilderUIElement("VignetteCharacter", layoutName, Scaling::ToParent) {}

    const std::string& layoutName() const { return _layoutName; }
    void changeHead(std::string_view name);  // "" removes the head
    void changeBody(std::string_view name);
    void reverseFacing() { _sprite->setScaleX(-_sprite->scaleX()); }
    void readjustPosition();  // moves its bottom left corner to the origin
    float restOffset() const;

    enum class Voice { Heard, Silent };
    void speak(Voice = Voice::Heard);

    rt::Container* vignetteCharacter = nullptr;
    rt::Image *head = nullptr, *body = nullptr;
    StoryActor* actor = nullptr;

private:
    struct Limb {
        std::string_view word;
        rt::Image* posed = nullptr;  // the latest pose's own image, such as "head_glad"
    };

    void bind(rt::Binder&) override;
    void build() override;
    void change(Limb&, rt::Image& plain, std::string_view name);
    void followTheHand();

    Limb _head{"head"}, _body{"body"};
};

}  // namespace game
