// Asking for a rating
//
// When the player arrives at home, the popup flow calls `canShowPopup`, which follows the rules of
// "RatingConfig". Five stars lead to the store's page, and fewer to a short checklist. Once the player has
// been to the store or has sent the checklist, we do not ask again until the game's next version. Otherwise,
// we ask again after some days and sessions. If this feature is switched off, the popup flow opens the older
// RateOurAppPopup by its own rules.
#pragma once
#include "features/rating/RatingConditionManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

class RatingTracking {
public:
    using Text = std::string_view;
    static constexpr const char *RATING = "rating", *EVENT_ID = "event_id", *SUB_EVENT_ID = "sub_event_id";
    static constexpr const char *TOT_TIME = "tot_time", *TASK_ID = "task_id", *STARS = "stars";

    void taskStart() const;
    void taskUpdate(rt::Milliseconds startTime, Text subEventId, Text taskId = {}) const;
    void appPopupClicked(Text popupName, Text clickName, int stars) const;
};

class RatingManager : public IService {
public:
    static constexpr rt::Name NAME = "RatingManager";
    static constexpr int MOST_STARS = 5;

    void injectDependencies(ServicesManager&) override;

    bool canShowPopup();  // the first call of a run counts a session
    bool isNewRatingEnabled() const { return conditionManager().isFeatureEnabled(); }
    bool isStarPopup() const { return config()["starsPopup"].toBool(); }
    rt::Value feedBackOptions() const { return config()["ratingLocalizations"]; }  // text keys

    void resetSessionData();
    void addSessionCount();
    void setRatedVersion();
    void setRating(int stars) { _rating = stars; }
    void goToStore();
    void submitFeedback(rt::Milliseconds startTime, std::string_view feedback);

    const RatingTracking& tracking() const { return _tracking; }
    const RatingConditionManager& conditionManager() const { return *_conditionManager; }
    static rt::Value config() { return RatingConditionManager::config(); }

private:
    std::optional<RatingConditionManager> _conditionManager;
    RatingTracking _tracking;
    bool _sessionCounted = false;
    int _rating = MOST_STARS;
};

}  // namespace game
