#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

class Quest;

// A quest whose count is the event's score. Each time the event repeats, it uses the next of its `quests`.
// With `questResetTime` the event is a daily challenge: after each such period, the score returns to 0 and
// the next quest begins.
struct EventCollectionModule : EventModule {
    static constexpr std::string_view WEEKEND_LEAGUE_QUEST = "weekendLeagueQuest";

    struct Turn {
        std::string questType, target;
        int targetAmount = 0;
        static const rt::FieldList& fields();
    };

    rt::Value questObject;  // the data for a QuestVO
    std::vector<Turn> quests;
    double baseTime = 0, questResetTime = 0;
    std::vector<double> pointSystem;  // points for a win, at each step of a streak
    bool loadFromSavedData = false;

    // The quest and its saved progress have this id. It is the event's id, followed by "_2" if this is the
    // event's `secondaryCollection`.
    std::string specialEventId;
    void belongTo(const std::string& questId);

    void generateRandomQuest(const EventDef&);
    double questEndTime() const;  // the end of the current period

    bool onLevelFail(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool onWinGrown(const EventDef&, Progress&, const PlayedLevel&) const override;
    bool isLevelValid(const EventDef&, const Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();
    void afterRead(const rt::Value&) { _countsEverywhere = questObject["miniMapRestricted"] == "all"; }

private:
    double period() const;
    bool countsAStreak() const { return questObject["quest_type"] == "Win Streak"; }
    bool changeRecord(Progress& ofTheEvent, const std::function<bool(Progress&)>& change) const;
    void completeWhatIsReached(const EventDef&, Progress&, const Quest&) const;

    bool _countsEverywhere = false;
};

}  // namespace game
