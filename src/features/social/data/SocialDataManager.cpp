#include "features/social/data/SocialDataManager.h"

#include "data/Errors.h"
#include "data/Log.h"
#include "features/store/SubscriptionManager.h"
#include "services/ServicesManager.h"
#include "services/gs/social/DisplayManager.h"

namespace game {

const rt::FieldList& SocialDataVO::fields() {
    static const rt::FieldList list{{"subscriptionEndTime", &SocialDataVO::subscriptionEndTime},
                                    {"selectedAvatar", &SocialDataVO::selectedAvatar},
                                    {"boostEndTimes", &SocialDataVO::boostEndTimes}};
    return list;
}

SocialDataManager& SocialDataManager::instance() {
    return Singleton::service<SocialDataManager>();
}

void SocialDataManager::build() {
    EventDispatcher::build();
    on(*_queue, rt::COMPLETE, [this] { onComplete(); });
}

void SocialDataManager::refresh(SocialRefresh wanted, rt::Action done) {
    SocialRefresh& next = _next ? *_next : _next.emplace(false, false);
    next = {next.me || wanted.me, next.friends || wanted.friends};
    if (done) _waitForNext.push_back(std::move(done));
    startNext();
}

void SocialDataManager::startNext() {
    if (_isRefreshing || !_next) return;
    const SocialRefresh now = *std::exchange(_next, std::nullopt);
    _waitForThis = std::exchange(_waitForNext, {});
    _isRefreshing = true;
    if (now.me) _queue->queue(_me);
    if (now.friends) _queue->queue(_friends);
    _queue->start();
}

void SocialDataManager::onComplete() {
    _isRefreshing = false;
    publish(getData());
    for (const rt::Action& done : std::exchange(_waitForThis, {})) done();
    send(REFRESHED);
    startNext();
}

SocialDataVO SocialDataManager::getData() const {
    if (_unanswered) return *_unanswered;
    if (!Singleton::gs().isInitialized()) return {};
    try {
        return rt::readRecord<SocialDataVO>(Singleton::gs().displayManager().displayData());
    } catch (const rt::LoadError& error) {  // bad data on the server: our next update replaces it
        rt::getLogger("Social").warn("The player's display data cannot be read: %s", error.what());
        return {};
    }
}

void SocialDataManager::setData(const SocialDataVO& data) {
    publish(data);
    send(REFRESHED);
}

// Sends the data to the server, with the player's name and picture if the profile has them. Data that does
// not arrive is sent again after the next refresh.
void SocialDataManager::publish(const SocialDataVO& data) {
    if (!Singleton::gs().isInitialized()) return;
    const SocialProfile& profile = _me->profile();
    gs::DisplayManager& display = Singleton::gs().displayManager();
    _unanswered = data;
    const auto sent = guarded([this, number = ++_published](const rt::Value&) {
        if (number == _published) _unanswered.reset();
    });
    const auto failed = [](const APIError&) {};
    if (profile.firstName.empty()) return display.changeDisplayData(rt::writeRecord(data), sent, failed);
    display.changeDisplay(profile.firstName, profile.photoUrl, rt::writeRecord(data), sent, failed);
}

void SubscriptionManager::tellFriends(std::int64_t endTime) const {
    SocialDataManager& profile = SocialDataManager::instance();
    SocialDataVO shown = profile.getData();
    shown.subscriptionEndTime = endTime;
    profile.setData(shown);
}

}  // namespace game
