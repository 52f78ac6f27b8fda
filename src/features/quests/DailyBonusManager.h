// The rules of the daily wheel, without anything on the screen
//
// The prize is a row of the wheel's loot table. One row is the jackpot, which has a loot table of its own.
// Both tables are rolled long before the spin. The wheel shows eight rows, and the prize and the jackpot are
// always among them. The rolled rows and the time of the last spin are saved twice, on the device and in the
// player's state. The game uses the later of the two records, so neither a new device nor an older save
// brings a second spin.
#pragma once
#include "features/rewards/LootTable.h"
#include "services/player/AbstractPersistableObject.h"

namespace game {

class IDailyBonusManager {
public:
    virtual const std::string& normalLoot() const = 0;
    // The row that was rolled in the wheel's table, and the one in the jackpot's table; empty until rolled.
    virtual const std::string& dailyBonusRewardKey() const = 0;
    virtual const std::string& dailyBonusJackpotKey() const = 0;
    virtual const std::vector<std::string>& face() const = 0;  // the rows of the eight slots

    virtual void tryRefresh() = 0;  // rolls what has not been rolled yet, and arranges the face
    virtual bool isBonusReady(int unlockedLevel) const = 0;
    virtual bool canShowDailyBonus() const = 0;     // false while the server cannot be reached
    virtual double getTimeToNextBonus() const = 0;  // milliseconds

    // Returns what was given; none if no prize was rolled. Does not check whether a spin is due.
    virtual std::optional<Rewards> claimBonus(int unlockedLevel) = 0;
    virtual void resetDailyBonus() = 0;  // a spin is due at once, for a new prize
    virtual void advanceProgress() = 0;  // today's spin is used up
    virtual void syncState() = 0;

    virtual std::optional<RewardDef> getBonus(int unlockedLevel) const = 0;
    virtual RewardDef prizeOf(std::string_view row, int unlockedLevel) const = 0;  // as it would be given
    virtual LootTable replaceKeys(LootTable) const = 0;  // replaces unlimited boosters with plain ones

protected:
    ~IDailyBonusManager() = default;
};

struct DailyBonusRecord {
    std::string dailyBonusRewardKey, dailyBonusJackpotKey;
    double dailyBonusLastReward = -1;
    static const rt::FieldList& fields();
};

class DailyBonusManager : public AbstractPersistableObject<DailyBonusRecord>, public IDailyBonusManager {
public:
    static constexpr rt::Name NAME = "DailyBonusManager";
    static constexpr std::string_view KEY = "com.fernlight.match.controller.DailyBonusManager";
    static constexpr std::size_t SLOTS = 8;

    DailyBonusManager() : AbstractPersistableObject(KEY) {}

    bool isDue() const;  // for this player, now; never while the login calendar is on

    const std::string& normalLoot() const override { return _normalLoot; }
    const std::string& dailyBonusRewardKey() const override { return _data.dailyBonusRewardKey; }
    const std::string& dailyBonusJackpotKey() const override { return _data.dailyBonusJackpotKey; }
    const std::vector<std::string>& face() const override { return _face; }

    void tryRefresh() override;
    bool isBonusReady(int unlockedLevel) const override;
    bool canShowDailyBonus() const override;
    double getTimeToNextBonus() const override;

    std::optional<Rewards> claimBonus(int unlockedLevel) override;
    void resetDailyBonus() override;
    void advanceProgress() override;
    void syncState() override;

    std::optional<RewardDef> getBonus(int unlockedLevel) const override;
    RewardDef prizeOf(std::string_view row, int unlockedLevel) const override;
    LootTable replaceKeys(LootTable) const override;

private:
    void build() override;
    bool hasItsTables() const;
    void roll();
    void arrange(const LootTable& normal);
    void startOver(double lastReward);
    void copyToPlayer();
    std::optional<RewardDef> rewardOf(std::string_view row, int unlockedLevel) const;

    std::string _normalLoot, _jackpotLoot;
    std::vector<std::string> _face;
};

}  // namespace game
