// The list of popups that home checks at each arrival, and its entries, except those of live events.
#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/MysteryBoxLoaderController.h"
#include "features/events/EventManager.h"
#include "features/heist/HeistManager.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/EndOfContentPopup.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/social/FacebookManager.h"
#include "features/social/PassedFriendManager.h"
#include "features/social/SocialInterface.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/social/identity/SIWAManager.h"
#include "features/social/popups/ConnectToFacebookPopup.h"
#include "features/social/popups/FacebookLivesPopup.h"
#include "features/social/requests/GameSocialHelper.h"
#include "features/story/Narrative.h"
#include "features/tutorial/TutorialManager.h"
#include "features/tutorial/TutorialNeighbours.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/display/Stage.h"
#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/config/GameConfigVO.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

constexpr double HOUR = 3'600'000;  // milliseconds

Config<FeaturesConfigVO> features() {
    return BootstrapConfig::getFeaturesConfig();
}

int unlockedLevel() {
    return Singleton::user().unlockedLevelId();
}

bool online() {
    return Singleton::networkAvailable();
}

bool sessionRulePasses(std::string_view rule) {
    return features()->newSessionEnabled &&
           Singleton::criteriaManager().isValidCriteria(CriteriaTypes::SESSION_FLOW, rule).toBool();
}

int popupsOpenOrQueued() {
    const auto isBesideTheQueue = [](const auto& element) {
        const auto popup = element.template as<BaseUIBuilderPopup>();
        return popup && !FLPopUpManager::hasPopupInQueue(*popup);
    };
    const CRMManager& campaigns = Singleton::crmManager();
    return FLPopUpManager::queueLength() + (campaigns.hasPopup() || campaigns.launchWaits()) +
           int(std::ranges::count_if(FLPopUpManager::getAllPopUps(), isBesideTheQueue));
}

constexpr std::string_view INVITATION = "ConnectToFacebook", SPECIAL = "the special";

bool isAtConnectLevel() {
    return unlockedLevel() == BootstrapConfig::getGameConfig()->fbConnectPopupLevel;
}

// True if the player is past the level at which the invitation to connect opens, but has never seen it.
bool hasMissedTheInvitation() {
    const int level = BootstrapConfig::getGameConfig()->fbConnectPopupLevel;
    return level > 0 && unlockedLevel() > level && !Singleton::user().isPopupShowed(INVITATION);
}

}  // namespace

// Called at home and at the start of each level, so that the first level of a new day counts for that day's
// quests.
void PopupFlowManager::renewExpiredQuests() {
    GenericQuestManager& quests = Singleton::questManager();
    if (quests.questLog().isLogExpired()) quests.resetAllQuests();
}

void PopupFlowManager::beginAnArrival() {
    const rt::Milliseconds today = rt::runtime().time().localMidnight();
    if (std::exchange(_today, today) != today) _shown.clear();
    GenericQuestManager& quests = Singleton::questManager();
    // afterMapReady renews the quests, too, but perhaps hours later: it only runs when the player has closed
    // the popups that home opens first.
    quests.questLog().isLogExpired() ? renewExpiredQuests() : quests.tellWhatIsPast();
}

bool PopupFlowManager::isHomeInView() {
    return isAtHome() && !Singleton::tutorialManager().started() &&
           Singleton::sessionFlags().minimapCurrentFlow.empty();
}

void PopupFlowManager::afterMapReady(int roomForPopups, bool playsOn) {
    using Flow = PopupFlowManager;
    struct Entry {
        int priority;
        bool (Flow::*popup)();
        int most = 1;  // the most popups that it opens at once
        bool waitsForLeisure = false;
    };
    static constexpr Entry MAP_READY_LIST[] = {
        {998, &Flow::endOfContent},  // shown once per player; lower in the list it might never be reached
        {997, &Flow::heistPopup},
        // Introductions of features come before everything that can wait: see hasAnIntroduction.
        {996, &Flow::heistIntroduction, 2},
        {995, &Flow::fbConnectPopup},
        {28, &Flow::newNarrativeContentPopup},
        {27, &Flow::ratingPopup, 1, true},
        {26, &Flow::showFTUEs},
        {25, &Flow::tradeAfterTheEnd},
        {24, &Flow::timesUpPopup},
        {23, &Flow::newCollection},
        {22, &Flow::dailyBonus},
        {21, &Flow::crmGameLaunch},
        {20, &Flow::dailyLogin},
        {19, &Flow::avatarUnlockPopup},
        {18, &Flow::storePopup},
        {17, &Flow::narrativePendingPearls},
        {16, &Flow::pendingRewardsVisual},
        {15, &Flow::preEventsFTUE},
        {14, &Flow::eventSpecialFlow},
        {13, &Flow::preTransitionEventPopup},
        {12, &Flow::newSeasonalNarrativeStartPopup},
        {11, &Flow::questPopup},
        {10, &Flow::happyHour},
        {9, &Flow::outOfLives},
        {8, &Flow::passedFriendPopup},
        {6, &Flow::sendLivesPopup, 1, true},
        {5, &Flow::rateApp, 1, true},
        {4, &Flow::FTUEPopups},
        {3, &Flow::enoughEventKeysPopup},
        {2, &Flow::heistSpecialPopups},
    };
    static_assert(std::ranges::is_sorted(MAP_READY_LIST, std::greater(), &Entry::priority));

    if (ScreenID::active() != ScreenID::MAIN_MAP_SCREEN) return;
    renewExpiredQuests();

    if (!isHomeInView()) return;

    if (crmGameLaunchShowed()) bus().send(NotificationType::SHOW_CRM_POPUP);  // else crmGameLaunch sends it
    int placesLeft = features()->popupLimiterMaxAmount;
    int stillLoading = 0;
    const int openBefore = popupsOpenOrQueued();
    for (const Entry& entry : MAP_READY_LIST) {
        const int open = popupsOpenOrQueued();
        const int room = roomForPopups - stillLoading - (open - openBefore);
        if (placesLeft <= 0 || room <= 0) return;
        if (entry.most > room || (playsOn && entry.waitsForLeisure)) continue;
        _room = room;
        _playsOn = playsOn;
        if ((this->*entry.popup)()) {
            --placesLeft;
            if (entry.most > 1) stillLoading = entry.most - (popupsOpenOrQueued() - open);
        }
        _room = UNLIMITED;
        _playsOn = false;
    }
    Singleton::sessionFlags().minimapJustShown = false;
}

bool PopupFlowManager::hasAnIntroduction() const {
    return Singleton::heistManager().isNew() || isTimeToConnect();
}

bool PopupFlowManager::hasAPrizeToShow() {
    const std::optional<EventList> ended = getPendingEvents();
    return !UnseenPrizes::all().empty() || (ended && !ended->empty()) ||
           Singleton::eventManager().isAResultAwaited() || Singleton::heistManager().isWinPopupOwed();
}

bool PopupFlowManager::isTimeForASale() const {
    return !hasAPrizeToShow() && !hasAnIntroduction() && !leagueToExplain() &&
           (isShown(SPECIAL) || !Singleton::seasonalNarrativeManager().isToBeIntroduced()) &&
           !Singleton::tutorialManager().isAvailable(TutorialManager::MAP);
}

// ---- story, home and collections ----

bool PopupFlowManager::newNarrativeContentPopup() {
    if (!Singleton::narrativeManager().hasNewContent() || !Singleton::user().narrativeTutorialShown())
        return false;
    if (features()->narrative["minLevel"].toInt() > unlockedLevel()) return false;
    NamedPopups::queue("NarrativeNewContentPopup");
    return true;
}

// The pearls were granted with the win; this only shows them.
bool PopupFlowManager::narrativePendingPearls() {
    NarrativeManager& story = Singleton::narrativeManager();
    if (Singleton::firstTryWinManager().enabled() || !story.shouldClaimPearls() ||
        !story.shouldShowRewardPopup)
        return false;
    const LevelDef* level = BootstrapConfig::getLevelDictionary().find(RoundRecord::current().level);
    const std::optional<RewardDef> pearls = level ? story.getPearlReward(*level) : std::nullopt;
    if (!pearls) return false;
    Singleton::rewardGeneralSystem().showPopup({*pearls});
    story.shouldShowRewardPopup = false;
    return false;
}

// Offered only once for each level that the player reaches: after a lost level it would be in the way.
bool PopupFlowManager::newSeasonalNarrativeStartPopup() {
    const std::string visit = "special at level " + std::to_string(unlockedLevel());
    return offer(visit, Singleton::seasonalNarrativeManager().introPopup(), Place::Last,
                 [this] { setShown(SPECIAL); });
}

bool PopupFlowManager::newCollection() {
    const TutorialManager& tutorials = Singleton::tutorialManager();
    const double cooldown = features()->new_collection_popup_cooldown * HOUR;
    if (!features()->new_collection_popup_enabled || !(cooldown > 0)) return false;
    if (unlockedLevel() < Singleton::gameConfig().COLLECTIONS_UNLOCK) return false;
    if (!tutorials.hasTutorial("FTUE_COLLECTIONS") || tutorials.active()) return false;

    const User& user = Singleton::user();
    const bool hasRested = double(rt::now()) - user.newCollectionPopupCooldown() > cooldown;
    for (const auto& [id, collectible] : Singleton::collectibleManager().collectibles()) {
        if (!collectible.enabled || !collectible.featured || (!hasRested && id == user.newCollectionId()))
            continue;
        const auto show = [id] {
            if (!isHomeInView()) return;
            NamedPopups::queueOnce("NewCollectionPopup", {.subject = id}, [id] {
                Singleton::user().setNewCollectionPopupCooldown(double(rt::now()));
                Singleton::user().setNewCollectionId(id);
            });
        };
        Singleton::mysteryBoxLoaderController().loadSetId(id, show,
                                                          MysteryBoxLoaderController::Sets::Featured);
        break;
    }
    return false;
}

// ---- the day's things ----

bool PopupFlowManager::dailyBonus() {
    if (!sessionRulePasses(CriteriaTypes::DAILY_BONUS)) return false;
    bus().send(NotificationType::SHOW_DAILY_BONUS_POPUP);
    return true;
}

bool PopupFlowManager::dailyLogin() {
    if (!sessionRulePasses(CriteriaTypes::DAILY_LOGIN)) return false;
    bus().send(NotificationType::SHOW_DAILY_LOGIN_POPUP);
    return true;
}

bool PopupFlowManager::crmGameLaunch() {
    if (!Singleton::buildConfig().CRM_ENABLE || !firstTimeFor(CRM_GAME_LAUNCH)) return false;
    bus().send(NotificationType::SHOW_CRM_POPUP);
    return Singleton::crmManager().gameLaunch();
}

// storePopup and questPopup open nothing. They only count as popups, so that fewer others open when goods
// wait for the player.
bool PopupFlowManager::storePopup() {
    return sessionRulePasses(CriteriaTypes::MYSTERY_BOX);
}

bool PopupFlowManager::questPopup() {
    const auto config = CollectionsConfigVO::get();
    return config->questsActive && config->collectionsEnabled &&
           unlockedLevel() > Singleton::gameConfig().COLLECTIONS_UNLOCK &&
           Singleton::questManager().hasUnclaimedQuest();
}

// ---- hearts ----

bool PopupFlowManager::happyHour() {
    LifeManager& lives = Singleton::lifeManager();
    if (!lives.infiniteActive()) lives.startHappyHour();  // even if its popup was shown before
    return lives.infiniteActive() && offer(std::string(HAPPY_HOUR), makePopupNamed("InfiniteLivesPopup"));
}

bool PopupFlowManager::outOfLives() {
    if (Singleton::lifeManager().numLife() > 0 || isShown(OUT_OF_LIVES)) return false;
    NamedPopups::queue("OutOfLivesPopUp", {.subject = "map"});
    return true;
}

// Explains unlimited hearts to a player who has just won some. Home then opens no popup to explain them.
void RewardPopup::explainEndlessHearts() {
    if (_reward.type == Rewarder::REWARD_UNLIMITED_LIVES &&
        Singleton::popupFlowManager().firstTimeFor(PopupFlowManager::HAPPY_HOUR))
        _message->setText(localized("lives_unlimited_body"));
}

// ---- friends ----

bool PopupFlowManager::avatarUnlockPopup() {
    static constexpr std::string_view FEATURE = "Avatars", SEEN = "avatarRewardSeen";
    if (!Singleton::avatarsManager().enabled()) return false;

    std::vector<std::string> unseen;
    const auto recordOf = [](const std::string& avatar) {
        return User::composeFeatureDataMember({"avatarsList", avatar});
    };
    const auto avatars = AvatarsConfigVO::get();
    for (const AvatarDef& avatar : avatars->avatars) {
        const rt::Value record = Singleton::user().getFeatureData(FEATURE, recordOf(avatar.avatarId));
        if (!record.isNothing() && !record[SEEN].toBool()) unseen.push_back(avatar.avatarId);
    }
    if (unseen.empty()) return false;
    const auto note = [unseen, recordOf] {
        User& user = Singleton::user();
        for (const std::string& avatar : unseen) {
            rt::Value record = user.getFeatureData(FEATURE, recordOf(avatar));
            user.setFeatureData(FEATURE, recordOf(avatar), record.set(SEEN, true));
        }
    };
    return NamedPopups::queueOnce("NewAvatarPopup", {.subject = unseen.back()}, note) != nullptr;
}

bool PopupFlowManager::passedFriendPopup() {
    if (!PassedFriendManager::instance().friendWasPassed()) return false;
    if (Singleton::tutorialManager().active() || !online()) return false;
    NamedPopups::queue("PassedFriendPopup");  // queued, as the daily wheel may be open
    return true;
}

bool PopupFlowManager::isTimeToConnect() const {
    return (isAtConnectLevel() || hasMissedTheInvitation()) && online() && !isShown(INVITATION) &&
           Singleton::buildConfig().FACEBOOK_ENABLE && !Singleton::socialInterface().isFacebookConnected();
}

bool PopupFlowManager::fbConnectPopup() {
    if (!isTimeToConnect() || FLPopUpManager::hasPopupInQueue(ConnectToFacebookPopup::NAME)) return false;
    const auto popup = rt::make<ConnectToFacebookPopup>();
    popup->setExitCallback([] { bus().send(NotificationType::FB_CONNECT_POPUP_CLOSE); });
    popup->pushToQueue([this] {
        setShown(INVITATION);
        Singleton::user().recordPopupShownTime(INVITATION);
    });
    return true;
}

void TutorialNeighbours::offerToConnect() {
    const bool mayConnect =
        !FacebookManager::instance().connected() && Singleton::buildConfig().FACEBOOK_ENABLE;
    if (!mayConnect || !Singleton::popupFlowManager().fbConnectPopup())
        bus().send(NotificationType::FB_CONNECT_POPUP_CLOSE);
}

bool PopupFlowManager::FTUEPopups() {
    return isAtConnectLevel() && fbConnectPopup();
}

bool PopupFlowManager::sendLivesPopup() {
    const SocialInterface& social = Singleton::socialInterface();
    if (!social.isSocialConnected() || Singleton::siwaManager().isAppleConnected()) return false;
    const FacebookManager& facebook = FacebookManager::instance();
    if (social.isFacebookConnected() && !(facebook.isSessionValid() && facebook.seesFriends())) return false;
    if (!GameSocialHelper::hasFriendsToSend() || !online()) return false;
    return offer("SendLivesPopUp", rt::make<FacebookLivesPopup>(FacebookLivesPopup::Mode::Send));
}

// ---- the last level ----

bool PopupFlowManager::endOfContent() {
    static constexpr std::string_view MARK = "EndOfContent";
    const User& user = Singleton::user();
    const EventManager& events = Singleton::eventManager();
    const auto goesOn = [&](const EventDef& event) {
        return event.type == EventTypes::EVENT_TYPE_EOC && !events.isEventComplete(event);
    };
    if (!user.isUserOnLastLevel() || user.isPopupShowed(MARK)) return false;
    if (std::ranges::any_of(events.getActiveEvents(), goesOn)) return false;
    if (FLPopUpManager::hasPopupInQueue(EndOfContentPopup::NAME)) return false;
    rt::make<EndOfContentPopup>()->pushToQueue([] { Singleton::user().recordPopupShownTime(MARK); });
    return true;
}

}  // namespace game
