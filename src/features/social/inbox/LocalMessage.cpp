#include "features/social/inbox/LocalMessage.h"

#include "features/rewards/Rewards.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/gs/GS.h"
#include "services/player/User.h"

namespace game {

static constexpr std::string_view SOURCE = "social_gift";

LocalMessage::LocalMessage(const UserMessageVO& record) {
    id = record.id;
    sender = record.sender;
    body = record.body;
    giftType = typeIcon = record.giftType;
    giftId = record.data["id"].toString();
    if (record.data.isObject()) data = record.data;
}

bool LocalMessage::waits() const {
    return Singleton::user().messages().has(id);
}

// The feature that wrote the letter may write it again after a restart, so each id can be claimed only once.
void LocalMessage::accept() {
    Singleton::gs().saveSoon();
    if (!waits()) return;
    Singleton::user().removeMessage(id);
    if (!giftType.empty() && Singleton::rewardGeneralSystem().claim(id, {}, SOURCE)) {
        Singleton::trackingManager().gameBonus(giftType == "coins" ? "lollipops" : "", data["amount"].toInt(),
                                               SOURCE);
        process();
    }
    send(rt::COMPLETE);
}

}  // namespace game
