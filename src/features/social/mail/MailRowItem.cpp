#include "features/social/mail/MailRowItem.h"

#include "features/social/FacebookManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/Letters.h"
#include "features/social/mail/MailBackground.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"
#include "services/sound/SoundIds.h"

namespace game {

static std::string_view layoutFor(MailRowItem::Kind kind) {
    if (Singleton::siwaManager().isAppleConnected()) return "messages_siwa";
    return kind == MailRowItem::Kind::Connect ? "messages_connect" : "messages_no_mail";
}

MailRowItem::MailRowItem(Kind kind)
    : UIBuilderUIElement(NAME, layoutFor(kind), Scaling::ToParent), _kind(kind) {}

MailRowItem::MailRowItem(rt::Ref<AbstractMessage> message)
    : UIBuilderUIElement(NAME, "messages_list", Scaling::ToParent), _message(std::move(message)) {}

void MailRowItem::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    if (!_message) {
        b.maybe("connect", _connect);
        b.maybe("invite", _invite);
        b.maybe("incentive", _incentive);
        b.maybe("incentiveQty", _incentiveQty);
        return;
    }
    b.need("portrait", _portrait);
    b.need("Send_heart_button", _Send_heart_button);
    b.need("Claim_button", _Claim_button);
    b.need("Sent_button", _Sent_button);
    b.need("Friends_name", _Friends_name);
    b.need("receive_text", _receive_text);
    b.need("Sent_text", _Sent_text);
    b.need("Request_text", _Request_text);
}

void MailRowItem::build() {
    UIBuilderUIElement::build();
    if (_message) return showMessage();
    if (_connect) tap(_connect, [this] { onConnect(); });
    if (_invite) tap(_invite, [] { MailBackground::invite(); });
    if (!_incentive || !_incentiveQty) return;
    _incentive->setVisible(!Singleton::user().connectedToFB());
    _incentiveQty->setText("+" + std::to_string(Singleton::gameConfig().FB_INCENTIVE_REWARD_QTY));
}

void MailRowItem::showMessage() {
    const bool isWish = _message->giftType == "request_life", isGift = !isWish && Letters::isGift(*_message);
    _Friends_name->setText(Letters::senderOf(*_message));
    _receive_text->setText(Letters::textOf(*_message));
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{_Claim_button, _receive_text})
        part->setVisible(isGift);
    for (rt::DisplayObject* part :
         std::initializer_list<rt::DisplayObject*>{_Send_heart_button, _Request_text})
        part->setVisible(isWish);
    for (rt::DisplayObject* part : std::initializer_list<rt::DisplayObject*>{_Sent_button, _Sent_text})
        part->setVisible(!isWish && !isGift);
    Letters::showPortrait(*_message, *_portrait);
    for (ContainerButton* button : {_Claim_button, _Send_heart_button, _Sent_button})
        tap(button, [this] { onClaim(); });
}

void MailRowItem::onClaim() {
    if (Letters::mustWait(*_message)) return;
    const bool isHeart = _message->giftType == "life";
    playSound(isHeart ? SoundIds::SOUND_MORE_LIVES_PURCHASED : SoundIds::SOUND_CLAIM_QUEST_REWARD_URANIUM);
    once(*_message, rt::COMPLETE, [this] {
        const rt::Ref<rt::DisplayObject> self = removeFromParent();
        InboxManager::instance().refresh();
    });
    _message->acceptAndSendBack();
}

// Connecting rebuilds the mail list, which removes this row. So the callback must not use `this`.
void MailRowItem::onConnect() {
    FacebookManager::instance().loginWithCallback({.source = TrackingManager::SOCIAL_CONNECT_FROM_MAIL_POPUP},
                                                  [](FacebookManager::Outcome outcome) {
                                                      if (outcome == FacebookManager::Outcome::SocialReady)
                                                          InboxManager::instance().refresh();
                                                  });
}

}  // namespace game
