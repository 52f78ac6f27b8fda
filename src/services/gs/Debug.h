#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

namespace DebugFlags {
constexpr std::string_view LOGGING = "gsLogging";  // true (everything), a level, or {logger: level}
constexpr std::string_view LOCAL_ASYNC_OPS = "gsLocalAsyncOps";
constexpr std::string_view NVM_RESET = "gsNVMReset";  // deletes all saved data at the next start
constexpr std::string_view RESET_SOCIAL_STATE = "gsSSReset";
constexpr std::string_view FAKE_OFFLINE = "gsFakeOffline";
}  // namespace DebugFlags

// Named values with which developers change what the client does. They last for one run.
class Debug : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.debug.Debug";
    static constexpr rt::Message<> CHANGE{"change"};

    const rt::Value& getDebug(std::string_view flag) const { return _flags[flag]; }
    // Returns the flag's old value. An absent value removes the flag.
    rt::Value setDebug(std::string_view flag, rt::Value = true);
    void clear();

private:
    rt::Value _flags;
};

using DefaultDebug = Debug;

}  // namespace game
