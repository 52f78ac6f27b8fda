#pragma once
#include "services/gs/core/Injector.h"

namespace game::gs {

// Passes on the messages "update" and "reset" of the developers' companion. This service exists even without
// a connection, so that others can always listen.
class DefaultCompanionMessagesNotifier : public rt::EventDispatcher, public PriorityService {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.companion.CompanionMessagesNotifier";
    static constexpr rt::Message<rt::Value> UPDATE{"update"};
    static constexpr rt::Message<rt::Value> RESET{"reset"};

    void notify(std::string_view command, const rt::Value& data) {
        for (const auto& message : {UPDATE, RESET})
            if (message.name == command) send(message, data);
    }
};
using CompanionMessagesNotifier = DefaultCompanionMessagesNotifier;

}  // namespace game::gs
