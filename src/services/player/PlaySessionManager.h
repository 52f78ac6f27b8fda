#pragma once
#include "services/player/AbstractPersistableObject.h"

namespace game {

struct PlayRecord {
    static const rt::FieldList& fields();

    int play_consecutive_days = 0;
    std::int64_t last_play_timestamp = 0;        // seconds since 1970
    std::int64_t last_daily_play_timestamp = 0;  // the local midnight at which the last day of play began
};

// Counts consecutive days of play and, for this run only, the days and sessions that have begun.
class PlaySessionManager : public AbstractPersistableObject<PlayRecord> {
public:
    static constexpr rt::Name NAME = "PlaySessionManager";
    static constexpr int ONE_DAY_SECONDS = 86'400;

    PlaySessionManager() : AbstractPersistableObject("com.fernlight.match.controller.PlaySessionManager") {}

    void init();  // call it when play begins

    int play_consecutive_days() const { return _data.play_consecutive_days; }
    std::int64_t last_play_timestamp() const { return _data.last_play_timestamp; }
    std::int64_t last_daily_play_timestamp() const { return _data.last_daily_play_timestamp; }
    int play_days() const { return _days; }
    int play_sessions() const { return _sessions; }

private:
    int _days = 0, _sessions = 0;
};

}  // namespace game
