// STAND-IN
#pragma once
#include "services/gs/core/Injector.h"

namespace game::gs {

// Passes on what the developers' companion sends, under the message's type. No companion is connected.
class DefaultCompanionMessagesNotifier : public rt::EventDispatcher, public PriorityService {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.companion.CompanionMessagesNotifier";
    static constexpr rt::Message<rt::Value> UPDATE{"update"};
    static constexpr rt::Message<rt::Value> RESET{"reset"};
};
using CompanionMessagesNotifier = DefaultCompanionMessagesNotifier;

}  // namespace game::gs
