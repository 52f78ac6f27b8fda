#include "features/social/popups/FriendsListPopup.h"

#include "features/social/FacebookManager.h"
#include "features/social/data/SocialDataManager.h"
#include "features/social/requests/GameSocialHelper.h"
#include "runtime/display/SlicedImages.h"
#include "services/sound/SoundIds.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

void FriendsListPopup::bind(rt::Binder& b) {
    ThemedPopup::bind(b);
    b.need("button_close", _button_close);
    b.need("Send_button_lives", _Send_button_lives);
    b.need("Ask_lives_button", _Ask_lives_button);
    b.need("Send_button_mail", _Send_button_mail);
    b.need("checkbox", _checkbox);
    b.need("check_icon", _check_icon);
    b.need("Send_lives_header", _Send_lives_header);
    b.need("ask_lives_header", _ask_lives_header);
    b.need("Invite_friends_header", _Invite_friends_header);
    b.need("sendlives_text", _sendlives_text);
    b.need("hollowmere_friends_text", _hollowmere_friends_text);
    b.need("Allfriends_text", _Allfriends_text);
    b.need("invitefriends_text", _invitefriends_text);
    b.need("nofriends", _nofriends);
    b.need("noFriendsSent", _noFriendsSent);
    b.need("noFriendsAsk", _noFriendsAsk);
    b.need("All_tab_on", _All_tab_on);
    b.need("All_tab_off", _All_tab_off);
    b.need("Family_tab_on", _Family_tab_on);
    b.need("family_tab_off", _family_tab_off);
    b.need("placeholder", _placeholder);
}

void FriendsListPopup::init() {
    ThemedPopup::init();
    showTheMode();
    fillList();
    tap(_button_close, [this] { closePopUp(); });
    tap(_Send_button_lives, [this] { onSendLivesButton(); });
    tap(_Ask_lives_button, [this] { onAskLivesButton(); });
    tap(_checkbox, [this] { onCheckToggle(); });
}

void FriendsListPopup::showTheMode() {
    const bool asks = _mode == Hearts::Ask;
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _Send_button_lives, _Send_lives_header, _sendlives_text, _noFriendsSent})
        part->setVisible(!asks);
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _Ask_lives_button, _ask_lives_header, _hollowmere_friends_text, _noFriendsAsk})
        part->setVisible(asks);
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{
             _check_icon, _Send_button_mail, _Invite_friends_header, _invitefriends_text, _Allfriends_text,
             _All_tab_on, _All_tab_off, _Family_tab_on, _family_tab_off})
        part->setVisible(false);
    const bool hasSomebody = asks ? hasFriendsToAsk() : hasFriendsToSend();
    _nofriends->setVisible(!hasSomebody);
    for (ContainerButton* button : {_Send_button_lives, _Ask_lives_button, _checkbox})
        button->setEnabled(hasSomebody);
}

void FriendsListPopup::fillList() {
    rt::Container& parent = *_placeholder->parent();
    const rt::Rect place = _placeholder->bounds();
    auto& board = parent.addChildAt(rt::make<rt::Tiled>(texture("corkboard_textile")),
                                    parent.indexOf(*_placeholder) + 1);
    board.setSize(place.width, place.height);
    board.setPosition(place.origin());
    board.setTouchable(false);

    _list = &parent.addChildAt(
        rt::make<ScrollingContainer>(
            std::make_unique<InviteItemFactory>(),
            rt::Arrangement{
                rt::Arrangement::Grid, 10, {10, 4, 10, 4}, rt::HAlign::Center, rt::VAlign::Top, 3}),
        parent.indexOf(board) + 1);
    _list->setOptions({.horizontal = false, .scrollBar = false});
    _list->setSize(place.width, place.height);
    _list->setPosition(place.origin());

    for (const auto& [id, person] : SocialDataManager::instance().friends().getFriends()) {
        const bool mayGetOne = _mode == Hearts::Ask ? GameSocialHelper::canSendRequestLifeRequest(id)
                                                    : GameSocialHelper::canSendLifeRequest(id);
        if (person.id.empty() || person.name.empty() || !mayGetOne) continue;
        auto& row = static_cast<InviteItem&>(*_list->addScrollItem("inviteItem_" + id));
        row.init(person,
                 _mode == Hearts::Ask ? InviteItem::Purpose::AskForHeart : InviteItem::Purpose::SendHeart);
        _rows.push_back(&row);
    }
}

void FriendsListPopup::onCheckToggle() {
    _selectAll = !_selectAll;
    _check_icon->setVisible(_selectAll);
    for (InviteItem* row : _rows) row->setSelected(_selectAll);
}

std::optional<std::vector<std::string>> FriendsListPopup::chosen() {
    if (!Singleton::networkAvailable()) {
        rt::make<NetworkUnavailablePopup>()->displayPopUp();
        return {};
    }
    std::vector<std::string> ids;
    for (const InviteItem* row : _rows)
        if (row->selected()) ids.push_back(row->getFriendId());
    if (ids.empty()) return {};
    playSound(SoundIds::SOUND_PIECE_FLYING);
    return ids;
}

void FriendsListPopup::onSendLivesButton() {
    onButtonClick("send");
    if (FacebookManager::instance().showReconnectPopup()) return;
    if (const auto ids = chosen()) Singleton::gameSocialHelper().sendLife(*ids);
    closePopUp();
}

void FriendsListPopup::onAskLivesButton() {
    onButtonClick("ask");
    if (FacebookManager::instance().showReconnectPopup()) return;
    if (const auto ids = chosen()) Singleton::gameSocialHelper().requestLife(*ids);
    closePopUp();
}

bool FriendsListPopup::hasFriendsToSend() {
    return GameSocialHelper::hasFriendsToSend();
}

bool FriendsListPopup::hasFriendsToAsk() {
    return GameSocialHelper::hasFriendsToAsk();
}

}  // namespace game
