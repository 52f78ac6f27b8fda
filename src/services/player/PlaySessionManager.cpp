#include "services/player/PlaySessionManager.h"

#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationType.h"
#include "services/player/SavedMembers.h"

namespace game {

static const DeviceMoments LATELY{"com.fernlight.match.controller.PlaySessionManager",
                                  {{"last_*", When::Done}}};

const rt::FieldList& PlayRecord::fields() {
    static const rt::FieldList list{{"play_consecutive_days", &PlayRecord::play_consecutive_days},
                                    {"last_play_timestamp", &PlayRecord::last_play_timestamp},
                                    {"last_daily_play_timestamp", &PlayRecord::last_daily_play_timestamp}};
    return list;
}

PlaySessionManager& Singleton::playSessionManager() {
    return service<PlaySessionManager>();
}

void PlaySessionManager::init() {
    const rt::TimeSource& clock = rt::runtime().time();
    const std::int64_t today = clock.localMidnight() / 1000;
    const std::int64_t lastDay = std::exchange(_data.last_daily_play_timestamp, today);
    _data.last_play_timestamp = clock.now() / 1000;
    ++_sessions;
    if (lastDay == 0 || lastDay == today) return store();

    ++_days;
    _data.play_consecutive_days = today - lastDay == ONE_DAY_SECONDS ? _data.play_consecutive_days + 1 : 0;
    store();
    if (_data.play_consecutive_days > 0)
        bus().send(NotificationType::CONSECUTIVE_DAY_SESSION,
                   rt::Value::object({{"days", _data.play_consecutive_days}}));
}

}  // namespace game
