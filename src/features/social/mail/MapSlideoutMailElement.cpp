#include "features/social/mail/MapSlideoutMailElement.h"

#include "features/social/FacebookManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/Letters.h"
#include "features/social/mail/MailRowItem.h"
#include "services/bus/SocialNotifications.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

static constexpr float PADDING = 10;

void MapSlideoutMailElement::init(float placeholderWidth) {
    _background = &add<MailBackground>();
    _background->scaleToWidth(placeholderWidth);
    _list = &_background->phoneContainer().add<rt::ScrollContainer>(
        rt::Arrangement{rt::Arrangement::Vertical, PADDING, {0, PADDING, 0, PADDING}, rt::HAlign::Center});
    const rt::Rect place = _background->list().bounds();
    _list->setPosition(place.origin());
    _list->setSize(place.width, place.height);
    _list->setOptions({.horizontal = false, .scrollBar = false});

    const auto rebuild = [this] { onInboxRefresh(); };
    on(InboxManager::instance(), rt::COMPLETE, rebuild);
    on(FacebookManager::instance(), SocialEventType::LOGIN, rebuild);
    on(FacebookManager::instance(), SocialEventType::LOGOUT, rebuild);
    on(bus(), NotificationType::SIWA_LOGIN_SUCCESS, rebuild);
    on(bus(), NotificationType::SIWA_LOGOUT, rebuild);
    onInboxRefresh();
}

void MapSlideoutMailElement::onInboxRefresh() {
    Messages messages = InboxManager::instance().dataToShow();
    std::erase_if(messages, [](const auto& message) { return !Letters::canBeAnswered(*message); });
    if (messages.size() > MOST_MESSAGES)
        messages.erase(messages.begin(), messages.end() - std::ptrdiff_t(MOST_MESSAGES));
    _list->content().removeChildren();
    _background->list().setVisible(!messages.empty());
    _background->inviteButton().setVisible(!messages.empty() && !Singleton::siwaManager().isAppleConnected());

    constexpr float MARGIN = 15, CONNECT_MARGIN = 50, EMPTY_MARGIN = 20;
    for (const rt::Ref<AbstractMessage>& message : messages) addRow(rt::make<MailRowItem>(message), MARGIN);
    if (!messages.empty()) return;
    if (FacebookManager::instance().connected())
        addRow(rt::make<MailRowItem>(MailRowItem::Kind::Empty), EMPTY_MARGIN);
    else
        addRow(rt::make<MailRowItem>(MailRowItem::Kind::Connect), CONNECT_MARGIN);
}

void MapSlideoutMailElement::addRow(const rt::Ref<MailRowItem>& row, float margin) {
    _list->content().addChild(row);
    row->scaleToWidth(_list->width() - margin);
}

}  // namespace game
