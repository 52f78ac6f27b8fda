#pragma once
#include "features/events/EventDef.h"
#include "services/gs/state/Persistence.h"

namespace game {

class ProgressBar;

// The player's rival for the stalls. While the game runs it takes one node in each cycle; while the player is
// away it takes fewer. It is stunned after it has lost a node, and stops when the player has won the round.
// Each time it takes a node, it sends CAPTURE_ENEMY with the node's index.
class TerritoryEnemyManager : public rt::Object, private Persistable {
public:
    static constexpr std::string_view RANDOM_SELECTION = "random", WEIGHT_SELECTION = "weight";
    static constexpr int timeRate = 1000;  // milliseconds between two calls of `onTimer`

    explicit TerritoryEnemyManager(const EventDef& event) : _eventId(event.id) {}

    void init();     // for the current round
    void dispose();  // stops the rival until the next `init`
    void resetValues();
    void stopSaving() { _registration = {}; }

    void checkOfflineCapture();
    void onlineCapture();
    // No value if the rival cannot take any more nodes.
    std::optional<std::size_t> getTerritoryNode(const UserEventProgressVO&) const;
    void setProgressBar(ProgressBar&);

    int timesStunned() const { return _timesStunned; }
    int trucksAcquired() const { return _trucksAcquired; }
    double currentTime() const { return _currentTime; }
    double stunTime() const { return _stunTime; }
    bool roundOver() const { return _roundOver; }
    const rt::Value& cachedNode() const { return _cachedNode; }

private:
    void build() override;
    std::string_view defaultKey() const override {
        return "com.fernlight.match.controller.TerritoryEnemyManager";
    }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view key) override;

    const EventDef* market() const;  // null after the event's end
    bool isAtItsCap(const UserEventProgressVO&) const;
    bool capture();
    void startTimer();
    void onTimer();
    void onStun();
    void onDeactivate();
    void onActivate();
    void catchUp();
    void endRound();
    void save();
    void updateProgressBar();
    void rockIcon(float angle);

    const std::string _eventId;
    // Milliseconds
    double _offlineTime = 0;  // the player's absence is counted from this moment on
    double _currentTime = 0;  // time in the current cycle
    double _stunTime = 0;     // time left until the rival recovers

    rt::Value _cachedNode = rt::Value::object();
    int _timesStunned = 0, _trucksAcquired = 0;
    bool _roundOver = false;
    rt::Weak<ProgressBar> _progressBar;
    std::string _iconShown;
    PersistenceHandle _registration;
    rt::Handle _timer;
    rt::Scope _listening{*this};
};

}  // namespace game
