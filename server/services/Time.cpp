// The clock that a player cannot set.
#include "server/Service.h"

namespace server {

static const Operation CHECK_DAILY_LOGIN("CheckDailyLoginOp", [](Call& call) {
    return Value::object({{"current_timestamp", call.now / 1000}});
});

}  // namespace server
