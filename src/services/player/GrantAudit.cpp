#include "services/player/GrantAudit.h"

#include "data/Log.h"
#include "data/Value.h"

#include <string>

namespace game {

void GrantAudit::log() const {
    if (!amount && after == before) return;
    rt::getLogger("audit.earn")
        .info("%s(%s, %s, %s, %d, %d, %s)", std::string(kind).c_str(), std::string(source).c_str(),
              std::string(type).c_str(), rt::numberToText(amount.value_or(after - before)).c_str(), before,
              after, std::string(name).c_str());
}

}  // namespace game
