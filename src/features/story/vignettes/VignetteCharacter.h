// A character of a story scene or a vignette, facing right
//
// Scenes choose the names of its head and body. Each is a picture, shown by the layout's image of that pose
// ("head_glad" for "orlo_head_glad") or else by its plain "head" or "body". A layout with an actor needs no
// pictures: the head's name sets the actor's mood, and a picture for the plain "body" is an object in the
// actor's hand.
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
        rt::Image* posed = nullptr;  // the image for the last pose
    };

    void bind(rt::Binder&) override;
    void build() override;
    void change(Limb&, rt::Image& plain, std::string_view name);
    void followTheHand();

    Limb _head{"head"}, _body{"body"};
};

}  // namespace game
