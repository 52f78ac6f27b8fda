// How the player's actions become a quest's progress
//
// The manager keeps three families of quests: the timed set of the quest log, one quest for each live event
// that has one, and the side quests of the seasonal story. The player's actions are reported as
// QuestTrackers. Every quest gets every report, and its requirement decides whether the report counts. What
// happens on the board is only counted at first, and reported when the level is won. The celebration may add
// to these counts, so the win is reported again afterwards, with only what is new.
//
// Reports are processed in batches. If a batch completes a step of an event, the prize may be coins. Earned
// coins are progress, too: they make a new batch, which waits for its turn.
//
// GenericQuestManager.cpp keeps the families and chooses the list from which a new quest is drawn.
// QuestProgress.cpp creates the trackers. QuestEvents.cpp has all that concerns live events. There are two
// generations of this manager, which draw quests and expire in different ways: see QuestGenerations.h.
#pragma once
#include "features/quests/QuestLog.h"
#include "features/rewards/LootTable.h"
#include "services/ServicesManager.h"

#include <deque>

namespace game {

class GameObject;
struct AbstractStoreObject;
struct LevelDef;

class GenericQuestManager : public IService, public IQuestManager {
public:
    static constexpr rt::Name NAME = "GenericQuestManager";
    using Text = std::string_view;
    using QuestTable = rt::OrderedMap<rt::Ref<Quest>>;

    void injectDependencies(ServicesManager&) override;

    // ---- definitions ----
    const std::vector<QuestVO>& getQuestsDef() const override { return _questsDefs; }
    const QuestVO* getQuestDef(Text id) const override;
    static void setQuestForList(QuestList&, const QuestVO&);
    Config<CollectionsConfigVO> getCollectionsConfig() const override;
    virtual Config<rt::OrderedMap<LootTable>> lootConfigDefinition() const = 0;
    static std::string getIconTexture(const QuestVO&);
    static std::string getIconTexture(const Quest& quest) { return getIconTexture(quest.definition()); }

    // ---- the timed quests ----
    QuestLog& questLog() const { return *_questLog; }
    const Quests& getActiveQuests() const override { return _activeQuests; }
    Quest* getActiveQuest(Text id) const override;
    bool hasUnclaimedQuest() const;
    Rewards claimQuest(Quest&);         // returns what was given; nothing if incomplete or already claimed
    virtual void resetAllQuests() = 0;  // ends the current set, and starts a new one
    virtual void tellWhatIsPast() {}    // shows prizes of past sets that the player has not seen
    AbstractStoreObject getNewExtensionStoreObject() const;

    void addQuest(Quest&) override;
    void addQuests(const Quests&) override;
    void removeQuest(const Quest&) override;
    void removeAllQuests() override;
    rt::Ref<Quest> getNewEasyQuest(const Slot& slot) override { return getNewQuest(_easy, slot); }
    rt::Ref<Quest> getNewMediumQuest(const Slot& slot) override { return getNewQuest(_medium, slot); }
    rt::Ref<Quest> getNewHardQuest(const Slot& slot) override { return getNewQuest(_hard, slot); }

    // ---- the quests of live events, by the event's id ----
    Quests getEventQuests() const;
    Quest* getEventQuest(Text id) const { return _eventQuests.get(id).get(); }
    void addEventQuest(Text id, const QuestVO&);  // restores its progress and boost from the event
    void removeEventQuest(Text id);
    Quest* getBoostableQuest(Text id) const;  // a timed quest, or else an event's quest

    // ---- the story's side quests, by their own id ----
    enum class Restore { No, Yes };
    void addExternalQuest(rt::Ref<Quest>, Restore);  // does nothing if there is a quest with that id
    Quest* getExternalQuest(Text id) const { return _externalQuests.get(id).get(); }
    const QuestTable& getExternalQuests() const { return _externalQuests; }
    void resetExternalQuestSave(const QuestVO&);
    void removeExternalQuest(Text id) { _externalQuests.erase(id); }  // keeps its saved progress

    // ---- a level ----
    enum class AdWatched { No, Yes };  // yes: a quest's video was watched, and no level completed
    void onExplode(const GameObject&);
    std::function<void()> rememberTheLevel();  // returns a function that restores the counts of this moment
    void onCompleteGame(int levelId, AdWatched = AdWatched::No);  // call again after the celebration
    QuestTrackers getUpdates(int levelId, AdWatched = AdWatched::No) const;  // all progress made in the level
    void countLate(QuestTrackers);  // for a win that was not counted before the game closed
    void resetCounters();
    const QuestTrackers& explodeCollectData() const { return _explodeCollectData; }
    const QuestTrackers& matchBonusesCreated() const { return _matchBonusesCreated; }

    // ---- the features ----
    // With a `ctaCost`, reports that the player has paid this price to go on with the story. With 0, reports
    // which floor the player has reached in the heist.
    void onSpecialFlowComplete(int levelId, int ctaCost = 0);
    void updateSpecialQuests(Text questType, Text target);

protected:
    struct Difficulty : QuestList {
        Text defaultLoot, lowLevelLoot, fallbackRow;
    };

    // Chooses a quest from `list` for a slot of that difficulty, and returns a copy.
    virtual std::optional<QuestVO> nextUnlockedQuest(const std::vector<QuestVO>& list, const Difficulty&,
                                                     const Slot&) = 0;
    virtual Text lootSection() const = 0;  // the member of LootConfig with the prize tables of these quests
    bool isEligible(const QuestVO&, const Slot&) const;
    bool isInTheSet(const QuestVO&) const;

    Difficulty _easy{{}, "quest_default_easy_01", "quest_easy_02", "3"};
    Difficulty _medium{{}, "quest_default_med_01", "quest_med_02", "2"};
    Difficulty _hard{{}, "quest_default_hard_01", "quest_hard_02", "1"};
    std::vector<QuestVO> _tempActiveQuests;  // already drawn for the set that is being filled

private:
    // Whether a batch is passed on to live events. They notice won levels by themselves.
    enum class Events { NotTold, Told };
    struct Batch {
        QuestTrackers trackers;
        Events events;
    };

    void readDefinitions();
    void restore();
    void onStateRecovered();
    void payPastQuests();
    void restoreEventQuests();
    rt::Ref<Quest> getNewQuest(const Difficulty&, const Slot&);
    const QuestVO* followUpOf(const Quest* previous) const;
    static rt::Value saveDataOf(const QuestTable&);

    void listenForProgress();
    void onDeactivate();
    void onFailGame();
    int starsOf(const LevelDef&) const;
    // Boosters used {during the level, before its start}; see level/boosters/BoosterManager.cpp.
    static std::pair<int, int> boostersUsed();
    void report(QuestTrackers, Events);
    void updateTimedQuests(const QuestTrackers&);
    void updateOtherQuests(const std::function<bool(Quest&)>& change);
    static void matchLiveEvents(const QuestTrackers&);

    std::vector<QuestVO> _questsDefs;
    rt::Ref<QuestLog> _questLog;
    Quests _activeQuests;
    QuestTable _eventQuests, _externalQuests;
    rt::Value _questExtensionObjectDef;
    bool _questsOrdered = false;  // a quest makes no progress until the easier ones are complete
    std::deque<Batch> _batches;   // the first one is being processed

    bool _canCountExplosions = true;
    QuestTrackers _explodeCollectData, _matchBonusesCreated;
    QuestTrackers _toldOfTheWin;
    rt::Milliseconds _offlineDate = 0;  // shows whether the player has set the clock back while away
};

}  // namespace game
