#include "features/social/inbox/InboxManager.h"

#include "services/ServicesManager.h"
#include "services/analytics/InboxSize.h"
#include "services/bus/SocialNotifications.h"

namespace game {

Messages InboxDataManager::data() const {
    Messages waiting = _data;
    std::erase_if(waiting, [](const auto& message) { return !message->waits(); });
    return waiting;
}

void InboxDataManager::refresh() {
    if (refreshing()) return;
    _queue = rt::make<InboxDataAsyncQueue>();
    _sources = {rt::make<LocalInboxData>(), rt::make<SocialInboxData>()};
    once(*_queue, rt::COMPLETE, [this] { onComplete(); });
    for (const auto& source : _sources) _queue->queue(source);
    const rt::Ref<InboxDataAsyncQueue> queue = _queue;  // keeps it alive: `start` may finish the refresh
    queue->start();
}

void InboxDataManager::onComplete() {
    _queue = nullptr;
    _data.clear();
    for (const auto& source : std::exchange(_sources, {}))
        _data.insert(_data.end(), source->data().begin(), source->data().end());
    send(rt::COMPLETE);
}

int inboxSize() {
    return int(InboxManager::instance().data().size());
}

InboxManager& InboxManager::instance() {
    return Singleton::service<InboxManager>();
}

void InboxManager::build() {
    EventDispatcher::build();
    on(*_manager, rt::COMPLETE, [this] {
        if (std::exchange(_announces, false)) send(rt::COMPLETE);
    });
    // A refresh that is running may have missed the letter.
    on(bus(), NotificationType::NEW_LETTER, [this] {
        if (!_manager->refreshing()) return refresh();
        once(*_manager, rt::COMPLETE, [this] { refresh(); });
    });
}

Messages InboxManager::dataToShow() {
    for (const rt::Ref<AbstractMessage>& message : data())
        if (message->isAutomatic()) message->accept();
    return data();
}

void InboxManager::refresh(Announce announce) {
    _announces |= announce == Announce::Yes;
    _manager->refresh();
}

}  // namespace game
