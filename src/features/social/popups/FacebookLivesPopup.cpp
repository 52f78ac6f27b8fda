#include "features/social/popups/FacebookLivesPopup.h"

#include "features/social/FacebookManager.h"
#include "features/social/data/SocialDataManager.h"
#include "features/social/requests/GameSocialHelper.h"
#include "services/sound/SoundIds.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

static constexpr float GAP = 5, TILES_IN_A_ROW = 4;

void FacebookLivesPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("exitButton", _exitButton);
    b.need("sendLivesButton", _sendLivesButton);
    b.need("checkboxButton", _checkboxButton);
    b.need("checkIconImage", _checkIconImage);
    b.need("allLivesSendContainer", _allLivesSendContainer);
    b.need("fullContainer", _fullContainer);
    b.need("smallContainer", _smallContainer);
    b.need("friendsScroller", _friendsScroller);
    b.need("title", _title);
    b.need("sendText", _sendText);
    b.need("bodyText", _bodyText);
}

void FacebookLivesPopup::init() {
    UIBuilderPopup::init();
    tap(_exitButton, [this] { closePopUp(); });
    tap(_checkboxButton, [this] { selectAll(!_checkIconImage->visible()); });
    tap(_sendLivesButton, [this] { onSendLives(); });
    addTiles();
    selectAll(false);

    const std::string title = localized(_mode == Mode::Ask ? "ask_lives_title" : "sendlives_title");
    _title->setText(title);
    _sendText->setText(title);
    showTheCase();
}

void FacebookLivesPopup::addTiles() {
    _friendsScroller->setOptions({.horizontal = false, .scrollBar = false});
    _friendsScroller->content().setArrangement({rt::Arrangement::Flow, GAP, {}, rt::HAlign::Center});
    const float width = (_friendsScroller->width() - (TILES_IN_A_ROW - 1) * GAP) / TILES_IN_A_ROW;
    for (const auto& [id, person] : SocialDataManager::instance().friends().getFriends()) {
        const bool mayGetOne = _mode == Mode::Ask ? GameSocialHelper::canSendRequestLifeRequest(id)
                                                  : GameSocialHelper::canSendLifeRequest(id);
        if (person.id.empty() || person.name.empty() || !mayGetOne) continue;
        FacebookFriendElement& tile = _friendsScroller->content().add<FacebookFriendElement>(person, _mode);
        tile.scaleToWidth(width);
        tap(&tile.friendButton(), [this] { countSelected(); });
        _tiles.push_back(&tile);
    }
}

// Shows the list, or a text that explains why it is empty.
void FacebookLivesPopup::showTheCase() {
    _bodyText->setText(localized(SocialDataManager::instance().friends().getFriends().empty() ? "invite_tip4"
                                 : _mode == Mode::Ask ? "no_friends_to_ask"
                                                      : "already_sent_body"));
    const bool hasTiles = !_tiles.empty();
    _allLivesSendContainer->setVisible(!hasTiles);
    _fullContainer->setVisible(hasTiles);
    _smallContainer->setVisible(!hasTiles);
}

void FacebookLivesPopup::selectAll(bool selected) {
    for (FacebookFriendElement* tile : _tiles) tile->setSelected(selected);
    _checkIconImage->setVisible(selected);
    _sendLivesButton->setEnabled(selected);
}

void FacebookLivesPopup::countSelected() {
    const auto selected = std::ranges::count_if(_tiles, &FacebookFriendElement::selected);
    _checkIconImage->setVisible(selected == std::ssize(_tiles));
    _sendLivesButton->setEnabled(selected > 0);
}

void FacebookLivesPopup::onSendLives() {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    if (FacebookManager::instance().showReconnectPopup()) return;  // the session has expired
    std::vector<std::string> ids;
    for (const FacebookFriendElement* tile : _tiles)
        if (tile->selected()) ids.push_back(tile->id());
    GameSocialHelper& helper = Singleton::gameSocialHelper();
    if (!ids.empty()) {
        playSound(SoundIds::SOUND_PIECE_FLYING);
        _mode == Mode::Ask ? helper.requestLife(ids) : helper.sendLife(ids);
    }
    closePopUp();
}

}  // namespace game
