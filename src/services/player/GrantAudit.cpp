#include "services/player/GrantAudit.h"

#include "data/Log.h"

#include <string>

namespace game {

void GrantAudit::log() const {
    if (after == before) return;
    rt::getLogger("audit.earn")
        .info("earnedItem(%s, %s, %d, %d, %d, %s)", std::string(source).c_str(), std::string(type).c_str(),
              after - before, before, after, std::string(name).c_str());
}

}  // namespace game
