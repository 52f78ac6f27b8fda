// How a gift from the server reaches the player exactly once
//
// The server lists a letter again and again until the game deletes it there, so a lost response does no harm.
// Accepting a letter removes it from this storage, notes its id in the player's state and grants its gift,
// all in one save. If the server still lists a letter whose id is noted, the game ignores the letter and,
// once that save is on the disk, deletes it on the server.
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
