#include "features/social/page/FacebookMessageElement.h"

#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/Letters.h"
#include "features/social/pictures/Portrait.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/bus/SocialNotifications.h"
#include "services/sound/SoundIds.h"
#include "ui/DisplayUtils.h"
#include "ui/effects/EffectManager.h"

namespace game {

void FacebookMessageElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("portraitImage", _portraitImage);
    b.need("nameText", _nameText);
    b.need("messageText", _messageText);
    b.need("buttonText", _buttonText);
    b.need("claimButton", _claimButton);
    b.maybe("portraitFrame", _portraitFrame);
    b.maybe("typeIcon", _typeIcon);
}

void FacebookMessageElement::build() {
    UIBuilderUIElement::build();
    const bool isWish = _message->giftType == "request_life";
    _nameText->setText(Letters::senderOf(*_message));
    _messageText->setText(Letters::textOf(*_message));
    _buttonText->setText(localized(isWish ? "send_button_label" : "claim_button_label"));
    Letters::showPortrait(*_message, *_portraitImage);
    if (_typeIcon) _typeIcon->setTexture(texture(Letters::iconOf(*_message)), rt::Image::Fit::KeepSize);
    if (_portraitFrame)
        _portraitFrame->setTexture(
            texture(Portrait::frameFor(SocialDataManager::instance().friends().getFriend(_message->sender))),
            rt::Image::Fit::KeepSize);
    for (const char* face : {"claim", "send"})
        if (auto* picture = _claimButton->find<rt::DisplayObject>(face))
            picture->setVisible((face == std::string_view("send")) == isWish);
    tap(_claimButton, [this] { onClaim(); });
}

// The letter's gift flies up to the counters.
void FacebookMessageElement::flyIcon() {
    constexpr double SECONDS = 0.6;
    const bool isHeart = _message->giftType == "life";
    playSound(isHeart ? SoundIds::SOUND_MORE_LIVES_PURCHASED : SoundIds::SOUND_CLAIM_QUEST_REWARD_URANIUM);
    if (!_typeIcon) return;
    const rt::Size stage = rt::runtime().stage().size();
    const rt::Point counter{stage.width * (isHeart ? 0.07f : 0.33f), stage.height * 0.03f};
    DisplayUtils::addToStage(*_typeIcon);
    _typeIcon->setTouchable(false);
    EffectManager::instance().moveToCurved(
        *_typeIcon, _typeIcon->position(), counter, stage.width * 0.1f, EffectManager::Axis::Horizontal,
        SECONDS, [icon = rt::Weak(*_typeIcon)] { icon.with([](rt::Image& arrived) { arrived.dispose(); }); });
}

void FacebookMessageElement::onClaim() {
    if (Letters::mustWait(*_message)) return;
    _message->accept();
    if (_message->waits()) return;
    flyIcon();
    InboxManager::instance().refresh();
    const rt::Ref<rt::DisplayObject> self = removeFromParent();
    bus().send(NotificationType::SOCIAL_SCREEN_UPDATE);
}

}  // namespace game
