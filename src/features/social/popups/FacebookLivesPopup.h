#pragma once
#include "features/social/popups/FacebookFriendElement.h"
#include "runtime/controls/ScrollContainer.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

// Lets the player choose friends: those who may get a heart today, or those who may be asked for one.
class FacebookLivesPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "FacebookLivesPopup";
    using Mode = Hearts;
    explicit FacebookLivesPopup(Mode mode)
        : UIBuilderPopup(NAME, "facebook_revamp_send_lives_popup", BackKey::Closes), _mode(mode) {}

private:
    void bind(rt::Binder&) override;
    void init() override;
    void addTiles();
    void showTheCase();
    void selectAll(bool);
    void countSelected();
    void onSendLives();

    const Mode _mode;
    std::vector<FacebookFriendElement*> _tiles;
    ContainerButton *_exitButton = nullptr, *_sendLivesButton = nullptr, *_checkboxButton = nullptr;
    rt::DisplayObject* _checkIconImage = nullptr;
    rt::Container *_allLivesSendContainer = nullptr, *_fullContainer = nullptr, *_smallContainer = nullptr;
    rt::ScrollContainer* _friendsScroller = nullptr;
    rt::TextField *_title = nullptr, *_sendText = nullptr, *_bodyText = nullptr;
};

}  // namespace game
