#pragma once
#include "features/social/popups/InviteItem.h"
#include "features/social/popups/ThemedPopup.h"

namespace game {

// Shows friends on a cork board: those who may get a heart today, or those who may be asked for one.
class FriendsListPopup : public ThemedPopup {
public:
    static constexpr rt::Name NAME = "FriendsListPopup";
    explicit FriendsListPopup(Hearts mode) : ThemedPopup(NAME, "invitefriends_list"), _mode(mode) {}

    static bool hasFriendsToSend();
    static bool hasFriendsToAsk();

private:
    void bind(rt::Binder&) override;
    void init() override;
    void showTheMode();
    void fillList();
    void onCheckToggle();
    void onSendLivesButton();
    void onAskLivesButton();
    std::optional<std::vector<std::string>> chosen();  // no value if offline, or if nobody is selected

    const Hearts _mode;
    bool _selectAll = false;
    ScrollingContainer* _list = nullptr;
    std::vector<InviteItem*> _rows;

    ContainerButton *_button_close = nullptr, *_Send_button_lives = nullptr, *_Ask_lives_button = nullptr;
    ContainerButton *_Send_button_mail = nullptr, *_checkbox = nullptr;
    ContainerButton *_All_tab_on = nullptr, *_All_tab_off = nullptr;
    ContainerButton *_Family_tab_on = nullptr, *_family_tab_off = nullptr;
    rt::DisplayObject *_check_icon = nullptr, *_placeholder = nullptr, *_nofriends = nullptr;
    rt::TextField *_Send_lives_header = nullptr, *_ask_lives_header = nullptr;
    rt::TextField *_Invite_friends_header = nullptr, *_sendlives_text = nullptr;
    rt::TextField *_hollowmere_friends_text = nullptr, *_Allfriends_text = nullptr;
    rt::TextField *_invitefriends_text = nullptr, *_noFriendsSent = nullptr, *_noFriendsAsk = nullptr;
};

}  // namespace game
