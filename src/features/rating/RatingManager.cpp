#include "features/rating/RatingManager.h"

#include "features/rating/RatingPopup.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/Ratings.h"

namespace game {

using rt::Value;

void RatingTracking::taskStart() const {
    Singleton::trackingManager().rateStart(Value::object({{EVENT_ID, RATING}}));
}

void RatingTracking::taskUpdate(rt::Milliseconds startTime, Text subEventId, Text taskId) const {
    Value parameters = Value::object({{EVENT_ID, RATING}, {SUB_EVENT_ID, subEventId}});
    if (!taskId.empty()) parameters.set(TASK_ID, taskId);
    Singleton::trackingManager().ratingUpdate(parameters.set(TOT_TIME, double(rt::now() - startTime) / 1000));
}

void RatingTracking::appPopupClicked(Text popupName, Text clickName, int stars) const {
    Singleton::trackingManager().trackButtonClick(popupName, clickName, Value::object({{STARS, stars}}));
}

RatingManager& Singleton::ratingManager() {
    return service<RatingManager>();
}

void RatingManager::injectDependencies(ServicesManager&) {
    Ratings::init();
    _conditionManager.emplace();
}

bool RatingManager::canShowPopup() {
    if (!std::exchange(_sessionCounted, true)) addSessionCount();
    return conditionManager().canShowPopup();
}

void RatingManager::resetSessionData() {
    RatingRecord::set(RatingRecord::LAST_TIME_COUNT, rt::now());
    RatingRecord::set(RatingRecord::SESSION_COUNT, 0);
}

void RatingManager::addSessionCount() {
    RatingRecord::set(RatingRecord::SESSION_COUNT,
                      RatingRecord::get(RatingRecord::SESSION_COUNT).toInt() + 1);
}

void RatingManager::setRatedVersion() {
    RatingRecord::set(RatingRecord::RATED_VERSION, Singleton::gameConfig().VERSION);
}

void RatingManager::goToStore() {
    Ratings::rateAppInStore();
    setRatedVersion();
}

void RatingManager::submitFeedback(rt::Milliseconds startTime, std::string_view feedback) {
    _tracking.taskUpdate(startTime, isStarPopup() ? std::to_string(_rating) : RatingPopup::SUB_POPUP_1_4,
                         feedback);
    setRatedVersion();
}

}  // namespace game
