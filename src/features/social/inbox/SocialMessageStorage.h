// How a gift from the server reaches the player exactly once
//
// The server keeps each letter until the game deletes it there. The game does so only after the letter was
// accepted and the device has saved that. If a response or even the device is lost before then, the server
// lists the same letters again, and they replace their copies here. Accepting a letter removes it from this
// storage in the same save that grants its gift. Its id stays in the player's state, because the server may
// list the letter again much later.
#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/gs/state/Persistence.h"

namespace game {

class SocialMessageStorage : public rt::EventDispatcher, private Persistable {  // COMPLETE: after `populate`
public:
    static constexpr rt::Name NAME = "SocialMessageStorage";
    static constexpr std::string_view ALLOWED_TYPES[] = {
        "coins",           "autoaccept_coins",  "autoaccept_set_coins", "life",   "request_life", "booster",
        "pregame_booster", "unlimited_booster", "unlimited_lives",      "uranium"};
    static SocialMessageStorage& instance();

    void populate();                                         // asks the server
    const rt::Value& requests() const { return _requests; }  // id -> letter
    bool remove(std::string_view id);                        // false if it is missing or was accepted before

protected:
    void build() override;

private:
    std::string_view defaultKey() const override { return "com.fernlight.match.inbox.SocialMessageStorage"; }
    void recover(std::string_view key, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view key) override;

    void clearNetworkRequests();
    void take(const rt::Value& messages);
    void store(rt::Value message);

    rt::Value _requests = rt::Value::object();
    PersistenceHandle _handle;
};

}  // namespace game
