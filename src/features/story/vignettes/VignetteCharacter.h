// A character of a story scene or a vignette, facing right
//
// Scenes dress it by the names of a head and a body. Each is a picture, shown by the layout's image of that
// pose ("head_glad" for "orlo_head_glad") or else by its plain "head" or "body". Where the layout has an
// actor, that plays whatever has no picture: the head's name gives it its mood, and a plain body that is a
// picture is something that it holds in its hand.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

class StoryActor;

class VignetteCharacter : public UIBuilderUIElement {
public:
    explicit VignetteCharacter(std::string_view layoutName)
        : UIBuilderUIElement("VignetteCharacter", layoutName, Scaling::ToParent) {}

    const std::string& layoutName() const { return _layoutName; }
    void changeHead(std::string_view name);  // "" takes it off
    void changeBody(std::string_view name);
    void reverseFacing() { _sprite->setScaleX(-_sprite->scaleX()); }
    void readjustPosition();  // its bottom left corner goes to the origin
    float restOffset() const;

    enum class Voice { Heard, Silent };
    void speak(Voice = Voice::Heard);

    rt::Container* vignetteCharacter = nullptr;
    rt::Image *head = nullptr, *body = nullptr;
    StoryActor* actor = nullptr;

private:
    struct Limb {
        std::string_view word;
        rt::Image* posed = nullptr;  // the image of the pose that was shown last
    };

    void bind(rt::Binder&) override;
    void build() override;
    void change(Limb&, rt::Image& plain, std::string_view name);
    void followTheHand();

    Limb _head{"head"}, _body{"body"};
};

}  // namespace game
