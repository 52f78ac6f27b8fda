#include "features/social/inbox/SocialMessage.h"

#include "features/social/SocialInterface.h"
#include "features/social/data/SocialDataManager.h"
#include "features/social/inbox/InboxManager.h"
#include "features/social/inbox/SocialMessageStorage.h"
#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/gs/GS.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

SocialMessage::SocialMessage(const rt::Value& record) {
    id = record["id"].toString();
    type = record["type"].toString();
    body = record["subject"].toString();
    sender = record["fromId"].toString();
    if (record["data"].isObject()) data = record["data"];
    giftType = typeIcon = data["type"].toString();
    giftId = data["id"].toString();
}

bool SocialMessage::waits() const {
    return SocialMessageStorage::instance().requests().has(id);
}

void SocialMessage::accept() {
    if (isWishToAnswer()) return answer();
    Singleton::gs().saveSoon();
    if (!SocialMessageStorage::instance().remove(id)) return;
    receive();
    send(rt::COMPLETE);
}

bool SocialMessage::isWishToAnswer() const {
    return waits() && giftType == GameSocialHelper::RQ_TYPE_REQUEST_LIFE && !isFromOperators() &&
           !isFromMyself() && GameSocialHelper::canSendLifeRequest(sender);
}

// The player may close the network's dialog, so the letter stays until the heart is sent. Then a second call
// of `accept` removes the letter. It sends no second heart, because the friend already got today's.
void SocialMessage::answer() {
    const auto sent = [id = id](const rt::Value&) {
        rt::make<SocialMessage>(SocialMessageStorage::instance().requests()[id])->accept();
        InboxManager::instance().refresh();
    };
    const auto notSent = [](const rt::Value&) {
        const bool hadADialog =
            Singleton::networkAvailable() && Singleton::socialInterface().isFacebookConnected();
        if (!hadADialog) rt::make<NetworkUnavailablePopup>()->displayPopUp();
    };
    Singleton::gameSocialHelper().sendLife({sender}, sent, notSent);
}

bool SocialMessage::isFromMyself() const {
    return !sender.empty() && sender == SocialDataManager::instance().me().profile().fbUid;
}

void SocialMessage::receive() {
    const bool isForHearts = std::ranges::count(GameSocialHelper::ALLOWED_RQ_TYPES, giftType) > 0;
    if (giftType.empty() || isFromMyself() || (!isForHearts && !isFromOperators())) return;

    const bool isPaid = type == "adminGift" && data.has("isFree") && !data["isFree"].toBool();
    const int amount = data["amount"].toInt();
    Singleton::trackingManager().socialReceiveGift(isPaid ? "delayed_paid_coins" : giftType, sender,
                                                   amount == 0 ? 1 : amount, giftType);
    process();
}

void SocialMessage::addLife() {
    data.remove("amount");
    AbstractMessage::addLife();
}

}  // namespace game
