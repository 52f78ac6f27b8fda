#include "features/social/inbox/InboxData.h"

#include "features/social/inbox/LocalMessage.h"
#include "features/social/inbox/SocialMessage.h"
#include "features/social/inbox/SocialMessageStorage.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {

void LocalInboxData::populate() {
    const rt::Value messages = Singleton::user().messages();
    for (const auto& [id, message] : messages.members())
        if (message.isObject())
            _data.push_back(rt::make<LocalMessage>(rt::readRecord<UserMessageVO>(message)));
    send(rt::COMPLETE);
}

void SocialInboxData::populate() {
    SocialMessageStorage& storage = SocialMessageStorage::instance();
    once(storage, rt::COMPLETE, [this, &storage] {
        for (const auto& [id, message] : storage.requests().members())
            if (message.isObject()) _data.push_back(rt::make<SocialMessage>(message));
        send(rt::COMPLETE);
    });
    storage.populate();
}

void InboxDataAsyncQueue::start() {
    _running = _commands.size();
    if (_running == 0) return send(rt::COMPLETE);
    for (const auto& command : _commands)
        once(*command, rt::COMPLETE, [this] {
            if (--_running == 0) send(rt::COMPLETE);
        });
    for (const auto& command : _commands) command->execute();
}

}  // namespace game
