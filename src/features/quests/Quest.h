#pragma once
#include "features/quests/Requirement.h"
#include "features/rewards/RewardDef.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

namespace game {

// A task with a target and a prize. If its type is unknown, it has no requirement and can never be completed.
class Quest : public rt::Object, public IRequirementTracker, public ISaveable {
public:
    explicit Quest(QuestVO);
    void restart(QuestVO);  // resets the progress, but not the prizes, the claim or the boost

    const QuestVO& definition() const { return _definition; }
    const std::string& id() const { return _definition.id; }
    const std::string& difficulty() const { return _definition.difficulty; }
    const std::string& lootTableId() const { return _definition.loot_id; }
    bool progression() const { return _definition.progression; }
    bool eoc() const { return _definition.eoc; }
    std::optional<double> comprate() const { return _definition.completionRate(); }

    // ---- progress ----
    Requirement* requirement() { return _requirement ? &*_requirement : nullptr; }
    const Requirement* requirement() const { return _requirement ? &*_requirement : nullptr; }
    bool update(const QuestTracker& tracker) override {
        return _requirement && _requirement->update(tracker);
    }
    virtual bool failLevel() { return _requirement && _requirement->failLevel(); }
    bool isComplete() const override { return _requirement && _requirement->isComplete(); }
    void forceComplete();
    void resetRequirementProgress() override;
    std::string simpleProgressText() const { return _requirement ? _requirement->progressString() : ""; }
    double simpleProgressPercent() const { return _requirement ? _requirement->progressPercent() : 0; }

    // ---- prizes ----
    virtual void rollForReward();  // a prize for each row of its loot table; a second call does nothing
    const Rewards& rewards() const { return _rewards; }
    bool isClaimable() const { return isComplete() && !claimed; }
    bool claimed = false;

    // ---- the boost; if its time runs out during a level, it still works until the player is home ----
    bool isBoostActive() const { return _requirement && _requirement->isBoostActive; }
    bool hasBonus() const { return isBoostActive() && _definition.boosterBonusType != QuestVO::BONUS_NONE; }
    rt::Milliseconds boostEndTime() const { return _boostEndTime; }
    void setBoostEndTime(rt::Milliseconds);
    const rt::Handle& timer() const { return _timer; }

    void loadFromSave(const rt::Value& record) override;
    rt::Value saveData() const override;

protected:
    void build() override;

    Rewards _rewards;

private:
    void watchBoost();
    void onBoostTick();
    void setBoostFlag(bool);
    bool hasBoostEnded() const;
    static void publishBoosts();  // defined in QuestEvents.cpp

    QuestVO _definition;
    std::optional<Requirement> _requirement;
    rt::Milliseconds _boostEndTime = 0;
    rt::Handle _timer;
};

using Quests = std::vector<rt::Ref<Quest>>;

}  // namespace game
