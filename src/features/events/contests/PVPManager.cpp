#include "features/events/contests/PVPManager.h"

#include "features/events/contests/Contests.h"
#include "services/bus/CollectionNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/gs/GS.h"
#include "services/gs/contests/PVPEventManager.h"

namespace game {

void PVPManager::initPVP(const EventDef& event) {
    send(Request::Events, event.id);
}

void PVPManager::updatePvpScore(const EventDef& event) {
    send(Request::Score, event.id);
}

void PVPManager::ackReward(const EventDef& event) {
    send(Request::Acknowledge, event.id);
}

void PVPManager::send(Request request, const std::string& eventId, int failures) {
    if (!Singleton::gs().isInitialized()) return;
    _retries[{request, eventId}].cancel();
    const auto retry = [this, request, eventId, failures] {
        if (failures >= RETRIES) return;
        _retries[{request, eventId}] =
            afterMs(Contests::pauseAfter(failures + 1), [=, this] { send(request, eventId, failures + 1); });
    };
    const auto success = guarded([=, this](const rt::Value& answer) {
        if (request == Request::Events) return answer["events"].has(eventId) ? getGroup(eventId) : void();
        if (!answer.has("group")) return retry();
        bus().send(NotificationType::GROUP_UPDATED, {eventId});
    });
    const auto failure = guarded([retry](const APIError& error) {
        if (error.name != "InvalidEventError" && error.name != "EventOverError" &&
            error.name != "UserNotInGroupError")
            retry();
    });

    gs::PVPEventManager& client = Contests::versusClient();
    if (request == Request::Events) client.getEvents(success, failure);
    if (request == Request::Group) client.getGroup(eventId, success, failure);
    if (request == Request::Score) client.updateScore(eventId, success, failure);
    if (request == Request::Acknowledge) client.ackReward(eventId, success, failure);
}

}  // namespace game
