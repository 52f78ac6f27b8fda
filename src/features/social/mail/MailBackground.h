#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// The sheet behind the mail list, with the button that sends hearts to friends.
class MailBackground : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "MailBackground";
    MailBackground() : UIBuilderUIElement(NAME, "messages_item", Scaling::ToParent) {}

    rt::Image& list() const { return *_list; }  // the list of letters covers this image
    rt::Container& phoneContainer() const { return *_phone_container; }
    ContainerButton& inviteButton() const { return *_inviteButton; }

    // Opens the list of friends who can get a heart, after a login if necessary. A player who hides their
    // friends from the game is asked to share them instead.
    static void invite();

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Image* _list = nullptr;
    rt::Container* _phone_container = nullptr;
    ContainerButton* _inviteButton = nullptr;
};

}  // namespace game
