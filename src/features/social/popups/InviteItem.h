#pragma once
#include "features/social/popups/FacebookFriendElement.h"
#include "ui/lists/ScrollingContainer.h"

namespace game {

// A friend's card on the cork board. A tap anywhere on it selects or deselects the friend.
class InviteItem : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "InviteItem";
    enum class Purpose { SendHeart, AskForHeart, Invite };
    InviteItem() : UIBuilderUIElement(NAME, "invitefriends_item", Scaling::ToParent) {}

    void init(const Friend&, Purpose);
    bool selected() const { return _selected; }
    void setSelected(bool);
    const std::string& getFriendId() const { return _friend.id; }

private:
    void bind(rt::Binder&) override;
    void update();
    void pinUp();

    Friend _friend;
    Purpose _purpose = Purpose::SendHeart;
    bool _selected = false;
    rt::TextField* _fname = nullptr;
    rt::Image *_portrait = nullptr, *_portraitBackground = nullptr;
    rt::DisplayObject *_vipCrown = nullptr, *_heartCheck = nullptr, *_mailCheck = nullptr;
    rt::DisplayObject *_pin_red = nullptr, *_pin_blue = nullptr, *_pin_green = nullptr;
    ContainerButton *_heartButton = nullptr, *_mailButton = nullptr;
    ContainerButton *_request_lives_icon = nullptr, *_request_lives_icon_checked = nullptr;
};

class InviteItemFactory : public IScrollItemFactory {
public:
    rt::Ref<rt::DisplayObject> createScrollItem(std::string_view instanceName) override;
};

}  // namespace game
