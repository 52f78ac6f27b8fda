// The saved data of the race
//
// One record has the event, the current round, and whether the player has seen the tutorial. It is saved
// after every change; changes in the same frame are saved together. A copy in the player's state restores the
// race after a reinstall.
#pragma once
#include "data/Record.h"
#include "services/gs/state/Persistence.h"

namespace game {

namespace RaceEventConst {
constexpr int PLAYER_RACER_ID = 0;  // the bots have 1 to 4
constexpr int FIRST_PLACE = 0, PODIUM_SIZE = 3, FOURTH_PLACE = 3;
constexpr double FINISH_PROGRESS = 1;
constexpr int NUMBER_OF_COMPETITORS = 5;
}  // namespace RaceEventConst

struct RaceRoundInfo {
    bool active = false;
    double startTime = 0;  // milliseconds since 1970
};

struct RaceBotVO {
    double progression = 0;  // share of the track
    int duration = 0;        // milliseconds for the whole track
    std::string avatar, strategy;

    static const rt::FieldList& fields();
    bool operator==(const RaceBotVO&) const = default;
};

struct RaceRecordVO {
    struct Event {
        bool active = false;
        int eventId = 0;
        int userWinStreak = 0, difficultyModifier = 0;
        int roundNumber = 0;  // from 1
        std::string playerAvatar;
        bool introSeen = false;
        bool lostOnce = false;  // true: the next loss makes the rivals slower
        int lastRacePosition = 0;
        static const rt::FieldList& fields();
    };
    struct Round {
        bool active = false;
        double startTime = 0;
        int amountOfLevelsBeaten = 0, lastLevelsBeatenSeen = 0;
        double lastProgressionTimestamp = 0;
        bool won = false;  // all levels won; stays true when the event is no longer configured
        std::vector<RaceBotVO> bots;
        std::vector<int> positions;  // by racer id; 0 leads
        static const rt::FieldList& fields();
    };
    Event event;
    Round round;
    bool tutorialSeen = false;  // kept after the event

    static const rt::FieldList& fields();
};

class RaceEventPersistence : public rt::Object, private Persistable {
public:
    static constexpr rt::Name NAME = "RaceEventPersistence";
    static RaceEventPersistence& getInstance();

    // ---- the event ----
    bool isInProgress() const { return _record.event.active; }
    int getRaceEventId() const { return _record.event.eventId; }
    void setRaceEventId(int eventId);  // starts the event
    void clearRaceEvent();

    int getUserWinStreak() const { return _record.event.userWinStreak; }
    void setUserWinStreak(int streak) { store(_record.event.userWinStreak, streak); }
    int getUserDifficultyModifier() const { return _record.event.difficultyModifier; }
    void setUserDifficultyModifier(int tier) { store(_record.event.difficultyModifier, tier); }
    const std::string& getPlayerAvatar() const { return _record.event.playerAvatar; }
    void setPlayerAvatar(const std::string& avatar) { store(_record.event.playerAvatar, avatar); }
    bool getIntroSeen() const { return _record.event.introSeen; }
    void setIntroSeen(bool seen) { store(_record.event.introSeen, seen); }
    bool getLostOnce() const { return _record.event.lostOnce; }
    void setLostOnce(bool lost) { store(_record.event.lostOnce, lost); }
    int getLastRacePosition() const { return _record.event.lastRacePosition; }
    void setLastRacePosition(int place) { store(_record.event.lastRacePosition, place); }
    int getRoundNumber() const { return _record.event.roundNumber; }

    // ---- its round ----
    RaceRoundInfo getRaceRoundInfo() const;
    bool isRoundActive() const { return _record.round.active; }
    void setRaceRoundInfo(const RaceRoundInfo&, int roundNumber);  // an inactive round clears the saved one
    void clearRaceRoundInfo();

    int getUserLevelsBeaten() const { return _record.round.amountOfLevelsBeaten; }
    void setUserLevelsBeaten(int levels);  // also saves the time, which decides the place at the finish
    double getUserLastProgressionTimestamp() const { return _record.round.lastProgressionTimestamp; }
    bool hasWonAllLevels() const { return _record.round.won; }
    void noteAllLevelsWon() { store(_record.round.won, true); }
    int getUserLevelsBeatenSeen() const { return _record.round.lastLevelsBeatenSeen; }
    void setUserLevelsBeatenSeen(int levels) { store(_record.round.lastLevelsBeatenSeen, levels); }
    const std::vector<int>& getPositions() const { return _record.round.positions; }
    void setPositions(const std::vector<int>& positions) { store(_record.round.positions, positions); }
    int playerPosition() const;  // 0 leads
    const std::vector<RaceBotVO>& getBots() const { return _record.round.bots; }
    void saveBots(const std::vector<RaceBotVO>& bots) { store(_record.round.bots, bots); }

    bool getTutorialSeen() const { return _record.tutorialSeen; }
    void setTutorialSeen(bool seen) { store(_record.tutorialSeen, seen); }

private:
    template <class T> void store(T& member, const T& value) {
        member = value;
        save();
    }
    void save();
    void takeFromPlayer();
    void build() override;
    std::string_view defaultKey() const override {
        return "com.fernlight.match.features.events.raceEvent.persistence.RaceEventPersistence";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override { return rt::writeRecord(_record); }

    RaceRecordVO _record;
    PersistenceHandle _handle;
};

}  // namespace game
