// When to ask for a rating after the arrival at home: by the new rules or, if they are switched off, by the
// old ones.
#include "features/promotions/ConfigPopupManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rating/RatingManager.h"
#include "features/rewards/Rewards.h"
#include "features/tutorial/awards/AwardBoosterFanfare.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/device/Ratings.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/texts/TimeFormat.h"
#include "ui/popups/NamedPopups.h"

namespace game {

static constexpr std::string_view RATE_OUR_APP = "RateOurApp";

bool PopupFlowManager::ratingPopup() {
    RatingManager& rating = Singleton::ratingManager();
    if (!rating.canShowPopup() || !Singleton::networkAvailable()) return false;
    rating.tracking().taskStart();
    NamedPopups::queue("RatingPopup");
    return true;
}

bool PopupFlowManager::rateApp() {
    const User& user = Singleton::user();
    if (Singleton::ratingManager().isNewRatingEnabled()) return false;
    if (user.unlockedLevelId() < GameConfig::RATE_APP_LEVEL || !Singleton::networkAvailable()) return false;
    if (user.ratingsShownAmount() == 0) {
        showInitialRatingsFlow();
        return true;
    }

    const User::Seconds asked = user.getPopupShownTime(ConfigPopupManager::RATE_POPUP);
    const bool isDue = asked == 0 || asked + GameConfig::RATE_APP_TIME <= TimeFormat::timestamp();
    if (isShown(RATE_OUR_APP) || !isDue || !Singleton::buildConfig().RATINGS_ENABLE) return false;
    if (user.ratedApp() || !user.wonLastTwoLevels()) return false;
    showRatingFlow();
    return true;
}

void PopupFlowManager::showInitialRatingsFlow() {
    static constexpr std::string_view GIFT = "single_block_breaker", CLAIM = "rating/gift", SOURCE = "rating";
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    if (rewards.isClaimed(CLAIM)) return showRatingFlow();  // has the gift, but was not asked yet
    const RewardDef gift = rewardNamed(GIFT, 1);
    if (!rewards.canBeWon(gift))  // the player gets a replacement, which the fanfare cannot show
        return rewards.showPopup(rewards.claim(CLAIM, {gift}, SOURCE).value_or(Rewards()),
                                 {.onClose = guarded([this] { showRatingFlow(); })});
    const auto give = guarded([this, &rewards, gift] {
        if (rewards.claim(CLAIM, {gift}, SOURCE) && isHomeInView()) showRatingFlow();
    });
    rt::runtime().stage().add<AwardBoosterFanfare>(GIFT, give, 1,
                                                   Singleton::textManager().getText("app_rating_body"));
}

void PopupFlowManager::showRatingFlow() {
    User& user = Singleton::user();
    setShown(RATE_OUR_APP);
    Ratings::setAppiraterEnabled(true);
    user.setRatingsShownAmount(user.ratingsShownAmount() + 1);
    NamedPopups::display("RateOurAppPopup");
    user.recordPopupShownTime(ConfigPopupManager::RATE_POPUP);
}

}  // namespace game
