// The login calendar: one prize a day, one day after the other. No screen leads to it; the console's command
// "dailyLogin" claims the day's prize.
#pragma once
#include "features/quests/daily/DailyLoginCalendarVO.h"
#include "services/ServicesManager.h"

namespace game {

class BaseUIBuilderPopup;
class DailyLoginManager;

// With this strategy a player may miss any number of days. Times are milliseconds since 1970.
class BaseCalendarStrategy {
public:
    BaseCalendarStrategy(DailyLoginManager& manager, const GenericDailyLoginCalendarConfig& config)
        : _manager(manager), _config(config) {}
    virtual ~BaseCalendarStrategy() = default;

    void resetDailyLogin();
    virtual void checkElapsedTime(double /*time*/) {}
    bool canShowMapBadge(double time) const;
    void advanceTime();

protected:
    DailyLoginManager& _manager;
    const GenericDailyLoginCalendarConfig& _config;
};

// A player who misses a whole day must pay to keep the streak, or start again.
class AggressiveCalendarStrategy : public BaseCalendarStrategy {
public:
    using BaseCalendarStrategy::BaseCalendarStrategy;
    void checkElapsedTime(double time) override;
};

class IDailyLoginManager {
public:
    virtual bool enabled() const = 0;
    virtual bool canShowMapBadge(double time) const = 0;  // a day can be claimed

protected:
    ~IDailyLoginManager() = default;
};

class DailyLoginManager : public IService, public IDailyLoginManager {
public:
    static constexpr rt::Name NAME = "DailyLoginManager";

    void injectDependencies(ServicesManager&) override;

    int currentCalendarId = 0;
    int currentDay = 1;                          // the day that the next claim pays
    double lastTimeRewardClaimed = 0;            // 0: no reward yet, or none since a reset
    const CalendarDef* currentCalendar() const;  // null if no calendar is configured
    static Config<DailyLoginCalendarVO> getDailyLoginCalendarConfig() { return DailyLoginCalendarVO::get(); }

    bool enabled() const override { return _config->enabled; }
    bool canShowMapBadge(double time) const override;
    void checkElapsedTime(double time) { _strategy->checkElapsedTime(time); }

    void claimReward();  // a day with the wheel ends only when the player has spun it
    void advanceTime();
    void resetDailyLogin();
    void swapStrategy(int strategyType);

    void load();
    void save() const;

private:
    void openWheel();
    void onVisit();

    Config<DailyLoginCalendarVO> _config;  // does not change while the game runs
    std::unique_ptr<BaseCalendarStrategy> _strategy;
    rt::Weak<BaseUIBuilderPopup> _wheel;
};

}  // namespace game
