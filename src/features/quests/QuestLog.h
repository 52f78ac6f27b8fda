#pragma once
#include "features/quests/IQuestManager.h"
#include "services/gs/state/Persistence.h"

namespace game {

struct TrackedQuest;

// The player's set of timed quests: an easy, a medium and a hard one, which expire together. Players who fail
// the harder ones several times get easier ones instead.
class QuestLog : public rt::Object, private Persistable {
public:
    static constexpr std::size_t QUESTS_IN_A_SET = 3;
    static constexpr std::string_view EXTENSION_ZONE = "QuestExtension";  // for the video that adds time

    QuestLog(double questTimer, double extensionTime, IQuestManager&);  // milliseconds

    Quests activeQuests;  // easiest first
    std::vector<std::string> viewedQuests;
    Quest* getQuestById(std::string_view id) const;
    bool isFinished() const;  // all quests are complete and claimed
    TrackedQuest tracked(const Quest&) const;

    // ---- a new set; leaveTimeForASet and leavePastPeriod do not save ----
    void fillActiveQuests();
    rt::Milliseconds startQuestTimer();
    void leaveTimeForASet();  // adds a day if the time left is too short for a new set
    void leavePastPeriod();   // once a day is over, counts the sets from 0 again
    void updateQuestPerDay();
    int currentQuestsViewedPerExpirationTime() const { return _setsThisPeriod; }

    // ---- the set's time; questsExpirationTime has no value without a set ----
    std::optional<rt::Milliseconds> questsExpirationTime() const { return _expiration; }
    rt::Milliseconds questsStartTime() const { return _expiration.value_or(0) - _duration; }
    bool isLogExpired() const;
    void setLastOnlineTime(rt::Milliseconds);

    // An extension raises the time left to this value. If more time is left, it changes nothing.
    rt::Milliseconds getQuestTimerExtension() const { return _extension; }
    rt::Milliseconds getQuestTimerExtensionFromAd() const;
    void extendExpiration() { extendBy(getQuestTimerExtension()); }
    void extendExpirationAds() { extendBy(getQuestTimerExtensionFromAd()); }

    // Prizes of completed quests that are no longer in a set: their definition was removed, or another save
    // of the player has replaced their set. They stay in the save until this is called.
    Rewards takePastPrizes();

    void wipeAllQuestProgress();
    void fromJSONObject(const rt::Value&);
    rt::Value toJSONObject() const;

private:
    void build() override;
    std::string_view defaultKey() const override { return "com.fernlight.match.quests.QuestLog"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& record) override;
    rt::Value persist(std::string_view key) override;

    Quests firstSet();
    Quests drawSet(const Quests& previous);
    rt::Ref<Quest> drawFor(std::size_t place, const IQuestManager::Slot&);
    void countFailure(const Quest& previous);
    void takeSet(Quests);
    void extendBy(rt::Milliseconds);
    void onQuestRestart(std::string_view id);

    IQuestManager& _manager;
    const rt::Milliseconds _duration, _extension;
    std::optional<rt::Milliseconds> _expiration;
    rt::Milliseconds _firstSetTime = 0;    // when the day's first set expires
    rt::Milliseconds _lastOnlineTime = 0;  // when the game last went to the background
    int _setsThisPeriod = 0;
    int _hardFails = 0, _mediumFails = 0;
    rt::Value _pastQuests = rt::Value::object();  // id -> saved quest
    PersistenceHandle _handle;
};

}  // namespace game
