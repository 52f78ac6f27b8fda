// Hearts
//
// A level costs a heart at its first move, and gives it back after a win. Below the cap, a heart grows back
// in each refill period, even while the game is closed. During a level the refill stops one heart below the
// cap, because the level's heart may still come back. Gifts cannot exceed the cap. Rewards and purchases can,
// and these spare hearts are lost only with lost levels.
//
// While a window of unlimited hearts is open, the player sees the cap, whatever the stored number is. When it
// closes, the stored number is at least the cap.
#pragma once
#include "runtime/clock/TimeSource.h"
#include "services/gs/state/Persistence.h"

namespace game {

struct CurrencyPurchase;

class LifeManager : public rt::EventDispatcher, private Persistable {
public:
    static constexpr rt::Name NAME = "LifeManager";

    // Sent after each visible change, and every second during a countdown. The value is true if a heart
    // has just grown back.
    static constexpr rt::Message<bool> CHANGE{"change"};
    static constexpr rt::Message<int> LIFE_CHANGED_ON_TIMER{"lifeChangedOnTimer"};  // number of stored hearts

    void init(int maxNumLife, int maxNumLifeReward, int replenishSeconds);  // adds hearts for the time away
    void initFromConfig();  // uses the values that "GameConfig" currently has for this player
    bool inited() const { return _inited; }

    int numLife();  // the number that the player sees
    void setNumLife(int);
    int maxNumLife() const { return _maxNumLife; }
    void setMaxNumLife(int cap) { _maxNumLife = cap; }
    bool isLifeAtMax() const { return _numLife == _maxNumLife; }
    bool canSpawnMoreLife() const { return _numLife < _maxNumLife; }

    void spendALife();
    void addALife(int amount = 1);
    void addBeyondTheCap(int amount);  // for rewards and purchases
    void addALifeFromBoard();
    void addALifeFromVideo();
    bool userLostALife() const { return _userLostALife; }
    void setUserLostALife(bool lost) { _userLostALife = lost; }

    // ---- the refill, in seconds ----
    int replenishTime() const { return _replenishTime; }
    void setReplenishTime(int);
    int timeToSpawn() const { return _timeToSpawn; }
    int timeToFullReSpawn() const;
    void startTimer();
    void stopTimer() { _timer.cancel(); }
    void setInPlay(bool);  // true while a level holds a heart that a win gives back

    // ---- unlimited hearts ----
    bool infiniteActive();  // side effect: closes a window that has ended
    void addInfiniteTime(rt::Milliseconds);
    int timeLeftForInfiniteSeconds() const;
    bool isHappyHour() const;
    void startHappyHour();

    // The window of unlimited hearts that some purchases of coins include.
    bool infiniteAvailableForFirstPurchase() const;
    bool infiniteAvailableForPurchaseBonus(double skuValue = 999) const;
    void onCurrencyPurchaseComplete(const CurrencyPurchase&);  // opens the window if the purchase succeeded

    bool infinite_purchased() const { return _infinite_purchased; }
    rt::Milliseconds infinite_expires_at() const { return _infinite_expires_at; }
    rt::Milliseconds infinite_purchased_at() const { return _infinite_purchased_at; }
    void set_infinite_purchased(bool open) { change(_infinite_purchased, open); }
    void set_infinite_expires_at(rt::Milliseconds time);
    void set_infinite_purchased_at(rt::Milliseconds time) { change(_infinite_purchased_at, time); }

    // ---- texts ----
    std::string timeToSpawnFormatted() const;
    std::string timeLeftForInfinite() const;
    std::string desc();  // for developers

protected:
    void build() override;
    void ending() override;

private:
    using Seconds = std::int64_t;
    static constexpr int NEVER = 1;

    std::string_view defaultKey() const override { return "com.fernlight.match.controller.LifeManager"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view key) override;
    void save();
    template <class T> void change(T& field, T value) {
        field = value;
        save();
    }

    static std::optional<int> subscriptionPerk(std::string_view name);  // defined in features/store
    static std::optional<int> extendedCap() { return subscriptionPerk("extend_lives_cap"); }
    static std::optional<int> shorterRefill() { return subscriptionPerk("lives_renewal_timer"); }

    bool hasSpare() const { return _numLife > _maxNumLife; }
    void onTimerUpdate();
    void incrementLifeWithTimer(int amount);
    void restartTimer();
    void restAtCap();
    void creditTimeSinceLastRefill(int countingUpTo);
    void catchUpSince(Seconds pause);
    void onSetLife();
    void onSubscriptionChanged();
    void infiniteStart(rt::Milliseconds end);
    void takeWindowFromPlayer();

    // Saved members
    int _numLife = 0;
    Seconds _lastReplenishTimestamp = 0;
    Seconds _videoAdTimeStamp = 0;
    bool _infinite_purchased = false;
    rt::Milliseconds _infinite_expires_at = NEVER;
    rt::Milliseconds _infinite_purchased_at = NEVER;

    int _maxNumLife = 0;
    int _replenishTime = 1;
    int _timeToSpawn = 0;
    Seconds _lastTick = 0;
    std::optional<Seconds> _deactivateTimestamp;
    bool _inited = false, _inPlay = false, _userLostALife = false;
    bool _spareInPlay = false;  // the last heart that was spent was above the cap
    rt::Handle _timer;
    PersistenceHandle _handle;
};

}  // namespace game
