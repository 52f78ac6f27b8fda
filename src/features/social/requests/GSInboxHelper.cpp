#include "features/social/requests/GSInboxHelper.h"

#include "services/ServicesManager.h"
#include "services/gs/GS.h"
#include "services/gs/core/Injector.h"
#include "services/gs/core/Logger.h"

namespace game {

static constexpr gs::Logger AUDIT = gs::getLogger("audit.gift");

std::string joined(const std::vector<std::string>& ids) {
    std::string text;
    for (const std::string& id : ids) text.append(text.empty() ? "" : ",").append(id);
    return text;
}

GSInboxHelper& GSInboxHelper::instance() {
    return Singleton::service<GSInboxHelper>();
}

void GSInboxHelper::send(const std::vector<std::string>& recipients, std::string_view type,
                         std::string_view subject, const rt::Value& data, gs::Inbox::Delivered delivered) {
    AUDIT.info("sendGift(%s, [%s])", type, joined(recipients));
    Singleton::gs().inbox().send(recipients, type, subject, data, std::move(delivered));
}

void GSInboxHelper::claimGift(std::string_view type, std::string_view sender, int balanceBefore,
                              int balanceAfter) {
    AUDIT.info("claimGift(%s, %s, %s, %s)", type, sender, balanceBefore, balanceAfter);
}

}  // namespace game
