// How a gift from the server reaches the player exactly once
//
// The server keeps a letter until it is told to delete it, and we tell it so only when the letter has been
// accepted and that is on this device's disk. So an answer may be lost at any moment, and the device as well:
// the same letters are listed again, and replace themselves here. Accepting one takes it out of this storage
// in the save that holds what it gave, and notes its id beside that in the player's state: the server may
// list it again, also after it has not done so for a while.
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
    const rt::Value& requests() const { return _requests; }  // id -> the letter as it came
    bool remove(std::string_view id);                        // whether it was there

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
