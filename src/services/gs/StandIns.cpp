// The classes of this folder's stand-ins. A real service takes its line into its own file.
#include "services/gs/live/CompanionMessagesNotifier.h"

namespace game::gs {

static const Injectable<DefaultCompanionMessagesNotifier> COMPANION_MESSAGES{
    "com.vantor.gs.companion.DefaultCompanionMessagesNotifier"};

}  // namespace game::gs
