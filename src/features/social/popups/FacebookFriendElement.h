#pragma once
#include "features/social/data/Friends.h"
#include "ui/UIBuilderUIElement.h"

namespace game {

enum class Hearts { Send, Ask };

// A friend to choose: each tap selects or deselects them.
class FacebookFriendElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "FacebookFriendElement";
    FacebookFriendElement(Friend person, Hearts wish)
        : UIBuilderUIElement(NAME, "facebook_friend_element", Scaling::ToParent), _friend(std::move(person)),
          _wish(wish) {}

    const std::string& id() const { return _friend.id; }
    bool selected() const { return _checkImage->visible(); }
    void setSelected(bool selected) { _checkImage->setVisible(selected); }
    ContainerButton& friendButton() { return *_friendButton; }

private:
    void bind(rt::Binder&) override;
    void build() override;

    const Friend _friend;
    const Hearts _wish;
    ContainerButton* _friendButton = nullptr;
    rt::Image *_portraitBackground = nullptr, *_portraitImage = nullptr;
    rt::DisplayObject *_vipCrownImage = nullptr, *_checkImage = nullptr;
    rt::DisplayObject *_heartAsk = nullptr, *_heartSend = nullptr;
    rt::TextField* _nameText = nullptr;
};

}  // namespace game
