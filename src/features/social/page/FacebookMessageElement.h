#pragma once
#include "features/social/inbox/AbstractMessage.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

// A letter on the friends' page.
class FacebookMessageElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "FacebookMessageElement";
    explicit FacebookMessageElement(rt::Ref<AbstractMessage> message)
        : UIBuilderUIElement(NAME, "facebook_message_element", Scaling::ToParent),
          _message(std::move(message)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void onClaim();
    void flyIcon();

    rt::Ref<AbstractMessage> _message;
    rt::Image *_portraitImage = nullptr, *_portraitFrame = nullptr, *_typeIcon = nullptr;
    rt::TextField *_nameText = nullptr, *_messageText = nullptr, *_buttonText = nullptr;
    ContainerButton* _claimButton = nullptr;
};

}  // namespace game
