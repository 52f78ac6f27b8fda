// Boosters that are free for a time
//
// There is one record for each booster that has ever been unlimited. The records are saved on the device and
// copied into the profile, where the rest of the game calls `infiniteBoosterIsActive`. The timer only updates
// the screens: the time left is always calculated from the clock, so a missed tick or time in the background
// does not matter.
#pragma once
#include "board/boosters/BoosterType.h"
#include "features/level/boosters/UnlimitedBooster.h"
#include "services/gs/state/Persistence.h"
#include "services/player/UnlimitedBoosterConfigVO.h"

#include <map>

namespace game {

// What a reward needs to make a booster free for a time.
class IUnlimitedBoosterManager {
public:
    using Text = std::string_view;

    virtual bool checkProperty(Text boosterName) const = 0;  // true if the booster has a record
    virtual void setActiveBooster(Text boosterName, const UnlimitedBooster&) = 0;
    virtual void addToBoosterArray(const UnlimitedBooster&) = 0;  // starts its countdown
    virtual bool isActive(Text boosterName) const = 0;
    virtual void setActive(Text boosterName, rt::Milliseconds until) = 0;  // for a booster that is not free
    virtual void addTime(Text boosterName, rt::Milliseconds until) = 0;    // for a booster that is still free
    virtual void startTimer() = 0;
    virtual std::optional<rt::Milliseconds> getTime(Text boosterName) const = 0;  // when its free time ends
    virtual void updateUserCollection() = 0;
    virtual Config<UnlimitedBoosterConfigVO> boosterConfig() const = 0;

protected:
    ~IUnlimitedBoosterManager() = default;
};

class UnlimitedBoosterManager : public IService, public IUnlimitedBoosterManager, private Persistable {
public:
    static constexpr rt::Name NAME = "UnlimitedBoosterManager";
    static constexpr rt::Name PLUS_EXTRA_MOVES_NAME = BoosterType::PLUS_EXTRA_MOVES;
    static constexpr rt::Name RAINBOW_NAME = BoosterType::RAINBOW;
    static constexpr rt::Name RAINBOW_DOUBLE_NAME = BoosterType::DOUBLE_RAINBOW;

    void injectDependencies(ServicesManager&) override;

    bool activated() const { return _activated; }
    int levelGate() const { return _levelGate; }
    bool levelGatePassed() const;

    // The name has the form "rainbow" or "unlimited_rainbow".
    std::optional<UnlimitedBoosterConfigVO::Booster> kindNamed(Text name) const;
    void grant(Text name, rt::Milliseconds duration);  // adds to the time left, up to the booster's cap
    void CRMUnlimitedGift(Text rewardName, rt::Milliseconds amount);  // claims a reward, which calls grant()
    void announceTimes();  // sends the times left, for a screen that has just opened

    bool checkProperty(Text boosterName) const override { return _activeBoosters.contains(boosterName); }
    void setActiveBooster(Text boosterName, const UnlimitedBooster&) override;
    void addToBoosterArray(const UnlimitedBooster&) override;
    void replaceBoosterArray(const UnlimitedBooster&);
    void removeFromBoosterArray(const UnlimitedBooster& booster) { std::erase(_boosters, booster.name); }
    bool isActive(Text boosterName) const override;
    void setActive(Text boosterName, rt::Milliseconds until) override;
    void addTime(Text boosterName, rt::Milliseconds until) override;
    void startTimer() override;
    std::optional<rt::Milliseconds> getTime(Text boosterName) const override;
    void updateUserCollection() override;
    Config<UnlimitedBoosterConfigVO> boosterConfig() const override;

private:
    Text defaultKey() const override { return "com.fernlight.match.controller.UnlimitedBoosterManager"; }
    void takeFromPlayer();
    void recover(Text key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(Text key) override;

    rt::Value savedFormsOver(rt::Value others) const;
    UnlimitedBooster& recordOf(Text boosterName);
    void save();
    void runOut(UnlimitedBooster&);
    void onActivate();

    bool _activated = false;
    int _levelGate = 0;
    std::map<std::string, UnlimitedBooster, std::less<>> _activeBoosters;  // also boosters that have run out
    std::vector<std::string> _boosters;                                    // boosters that are counted down
    rt::Value _dormant = rt::Value::object();  // the save, unchanged while the feature is off
    rt::Handle _timer;
    PersistenceHandle _registration;
};

}  // namespace game
