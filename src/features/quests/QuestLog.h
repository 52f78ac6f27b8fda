#pragma once
#include "features/quests/IQuestManager.h"
#include "services/gs/state/Persistence.h"

namespace game {

struct TrackedQuest;

// The player's set of timed quests: an easy, a medium and a hard one that expire together. A player who
// leaves the harder ones undone is given easier ones.
class QuestLog : public rt::Object, private Persistable {
public:
    static constexpr std::size_t QUESTS_IN_A_SET = 3;
    static constexpr std::string_view EXTENSION_ZONE = "QuestExtension";  // zone of the video that buys time

    QuestLog(double questTimer, double extensionTime, IQuestManager&);  // milliseconds

    Quests activeQuests;  // the easiest first
    std::vector<std::string> viewedQuests;
    Quest* getQuestById(std::string_view id) const;
    bool isFinished() const;  // all are complete and claimed
    TrackedQuest tracked(const Quest&) const;

    // ---- a new set; each of the first two saves ----
    void fillActiveQuests();
    rt::Milliseconds startQuestTimer();
    void leaveTimeForASet();  // adds a day if a new set could not be finished in the time left
    void leavePastPeriod();   // the sets of a period that is over no longer count
    void updateQuestPerDay();
    int currentQuestsViewedPerExpirationTime() const { return _setsThisPeriod; }

    // ---- its time ----
    std::optional<rt::Milliseconds> questsExpirationTime() const {
        return _expiration;
    }  // none before any set
    rt::Milliseconds questsStartTime() const { return _expiration.value_or(0) - _duration; }
    bool isLogExpired() const;
    void setLastOnlineTime(rt::Milliseconds);

    // The set then has this long left, unless it had longer.
    rt::Milliseconds getQuestTimerExtension() const { return _extension; }
    rt::Milliseconds getQuestTimerExtensionFromAd() const;
    void extendExpiration() { extendBy(getQuestTimerExtension()); }
    void extendExpirationAds() { extendBy(getQuestTimerExtensionFromAd()); }

    // Prizes of completed quests that are in no set any more: their definition is gone, or another save of
    // the player has replaced their set. They stay in the save until this is called.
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
    rt::Milliseconds _firstSetTime = 0;    // when the period's first set expires
    rt::Milliseconds _lastOnlineTime = 0;  // when the game last went to the background
    int _setsThisPeriod = 0;
    int _hardFails = 0, _mediumFails = 0;
    rt::Value _pastQuests = rt::Value::object();  // id -> its record
    PersistenceHandle _handle;
};

}  // namespace game
