// What the analytics save on the device, through `GS::persist`.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// The records whose requests failed, in numbered slots from 0, until they are sent successfully. A record is
// flat, and all its members come back as texts. Until `Singleton::gsInited()` is true, nothing can be saved,
// so new records are kept only in memory.
class AnalyticsSharedObject : public rt::Object {
public:
    static constexpr rt::Name NAME = "analyticsHooksCache";
    static constexpr std::string_view OLDER_STORE = "encryptedLocalStore";
    // The cache holds at most this many events, and this many starts and ends of sessions. So events that
    // pile up offline leave room for the sessions.
    static constexpr std::ptrdiff_t MOST_OF_A_KIND = 150;
    static bool isSession(const rt::Value& record);

    void add(const rt::Value& record);  // dropped if the cache has no room for its kind
    std::vector<rt::Value> records();   // oldest first
    void removeFirst(std::size_t count);
    void flush();

private:
    void open();

    std::vector<rt::Value> _records;
    bool _opened = false;
};

// Remembers the first id that the analytics used on this installation.
class UserIdHelper {
public:
    explicit UserIdHelper(std::string id) : userId(std::move(id)) {}
    std::string originalUserId() const;

    const std::string userId;
};

}  // namespace game
