#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// A tab of the friends' page. "socialScreenButtons" of MainMapConfig lists the tabs that may be opened.
class SocialScreenTabButton : public UIBuilderUIElement {
public:
    static constexpr std::string_view TYPE_NOTIFICATION = "notification", TYPE_PROFILE = "profile";
    static constexpr std::string_view TYPE_CLANS = "clans";
    static constexpr std::string_view STATE_BLOCKED = "blocked", STATE_SELECTED = "selected";
    static constexpr std::string_view STATE_UNSELECTED = "unselected";

    void changeState(std::string_view state);

protected:
    SocialScreenTabButton(rt::Name name, std::string_view type, std::string_view layoutName,
                          rt::Value configuration)
        : UIBuilderUIElement(name, layoutName, Scaling::ToParent), _type(type),
          _configuration(std::move(configuration)) {}

    void bind(rt::Binder&) override;
    void build() override;

    rt::Container* _notificationBubble = nullptr;

private:
    std::string_view _type;
    const rt::Value _configuration;
    ContainerButton* _button = nullptr;
};

class SocialScreenNotificationButton : public SocialScreenTabButton {
public:
    explicit SocialScreenNotificationButton(rt::Value configuration)
        : SocialScreenTabButton("SocialScreenNotificationButton", TYPE_NOTIFICATION,
                                "social_screen_notification_button", std::move(configuration)) {}

private:
    void bind(rt::Binder&) override;
    void build() override;
    void setBubble();

    rt::DisplayObject* _connectToFacebook = nullptr;
};

class SocialScreenProfileButton : public SocialScreenTabButton {
public:
    explicit SocialScreenProfileButton(rt::Value configuration)
        : SocialScreenTabButton("SocialScreenProfileButton", TYPE_PROFILE, "social_screen_profile_button",
                                std::move(configuration)) {}
};

class SocialScreenClansButton : public SocialScreenTabButton {
public:
    explicit SocialScreenClansButton(rt::Value configuration)
        : SocialScreenTabButton("SocialScreenClansButton", TYPE_CLANS, "social_screen_clans_button",
                                std::move(configuration)) {}
};

}  // namespace game
