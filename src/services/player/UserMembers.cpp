// How the profile's own members are merged and corrected: see SavedMembers.h. Each feature declares the
// members of its record itself.
#include "services/player/SavedMembers.h"

namespace game {
namespace {

const SavedMembers PROFILE{
    "",
    {// The way along the map
     {"maxLevel", Take::Further},
     {"unlockedLevelId", Take::Further},
     {"savedMaxLevel", Take::Further},
     {"levels", Take::Further},
     {"levels.*.statsFirstWinAttempt", Take::Fewer},
     {"levels.*.firstWinAttempt", Take::Fewer},  // fewer attempts mean more stars
     {"currentMapLevel", Take::ThisDevice},      // the player may be in this level now
     {"currentLevel", Take::ThisDevice},
     {"episodeLock", Take::Offered},
     {"firstWinAttempt", Take::Offered},
     {"stats*", Take::Further},
     {"statsLastUnlocked*", Take::Further, When::Noted},
     {"statsInstallTimestamp", Take::Fewer, When::Noted},
     {"wonLast*", Take::ThisDevice},

     // Goods
     {"coinsBalance", Take::Offered},  // the wallet then adds what was earned on this device
     {"wallet", Take::ThisDevice},
     {"uranium", Take::Earned},
     {"coal", Take::Earned},
     {"boosters", Take::Earned},
     {"pregameBoosters", Take::Earned},
     {"unlimitedBoosters", Take::Further, When::Noted},
     {"unlimitedBoosters.*.boosterExpirationTime", Take::TimeLeft, When::Noted},
     {"unlimitedHeartsUntil", Take::TimeLeft, When::Noted},
     {"eventCurrencies", Take::Earned},
     {"claims", Take::Further, When::Noted},
     {"acceptedLetters", Take::Further, When::Noted},
     {"unseenPrizes", Take::Further},
     {"joinedCopy", Take::Offered, When::Noted},
     {"owedGifts", Take::ThisDevice},

     // Purchases
     {"lastPurchaseTimestamp", Take::Further, When::Noted},
     {"starterPackTime", Take::Offered, When::Due},
     {"purchases", Take::Further},
     {"fulfilledPayments", Take::Further, When::Noted},
     {"purchases.*.last_purchase_ut", Take::Further, When::Done},
     {"purchases.*.*.last_purchase_ut", Take::Further, When::Done},
     {"purchases.*.purchase_qty", Take::Earned},
     {"purchases.*.*.purchase_qty", Take::Earned},
     {"bundles", Take::Further},
     {"currencyTransactions", Take::Further},
     {"subscriptions", Take::ThisDevice},

     // First times, and what has been shown
     {"oneTimeSeen_*", Take::Further},
     {"vignette", Take::Further},
     {"adjust", Take::Further},
     {"ftue*", Take::Further},
     {"tutorialLevelCompleted", Take::Further},
     {"eventIntroSeen", Take::Further},
     {"notificationVolume*", Take::Further},
     {"statsPopupsShown*", Take::Further, When::Done},
     {"lastSocialChannelTimestamps", Take::Further},
     {"lastSocialChannelTimestamps.*.*", Take::Further, When::Done},
     {"connectedToFB", Take::ThisDevice},
     {"acceptedPrivacyPolicy", Take::Offered},
     {"acceptedPushNotes", Take::Offered},
     {"ratedApp", Take::Offered},
     {"ratingsShown", Take::Offered},
     {"costumes", Take::Offered},
     {"devMenus", Take::Offered},
     {"debug", Take::Offered},
     {"deletedDAta", Take::Offered},

     // Daily rewards
     {"dailyLogin", Take::Further},
     {"dailyLogin.lastTimeRewardClaimed", Take::Further, When::Done},
     {"dailyBonus*", Take::Offered},
     {"dailyBonusLastReward", Take::Further, When::Done},

     // Collections and their boxes
     {"collection*", Take::Further, When::Noted},
     {"collectionsDuplicateMeter", Take::Earned},
     {"newCollectionId", Take::Offered},
     {"newCollectionPopupCooldown", Take::Offered, When::Done},
     {"boxStore", Take::Further},
     {"boxStore.boxPurchases", Take::Earned},
     {"boxStore.stickerPackPurchases", Take::Earned},
     {"boxStore.*.give_free", Take::Further, When::Due},
     {"boxStore.*.timer", Take::Further, When::Due},

     // Records that no feature declares, such as those that only an older version used
     {"features", Take::Further}}};

}  // namespace
}  // namespace game
