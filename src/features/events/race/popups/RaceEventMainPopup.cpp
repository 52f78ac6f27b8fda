#include "features/events/race/popups/RaceEventMainPopup.h"

#include "features/events/race/RaceEventRewardsController.h"
#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/popups/RaceEventToolsPopup.h"
#include "features/events/race/popups/RacePopups.h"
#include "features/level/MatchStarter.h"
#include "features/loading/LoadingOverlay.h"
#include "features/rewards/RewardsPopup.h"
#include "features/rewards/UnseenPrizes.h"
#include "features/social/avatars/AvatarsManager.h"
#include "features/tutorial/DioramaTutorialStep.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/PopupClasses.h"
#include "ui/time/TextFieldTimerUtil.h"

namespace game {
namespace {

using namespace RaceEventConst;

constexpr double START_SECONDS = 2;
constexpr double FINISH_SECONDS = 1.5;  // how long the final order is shown
constexpr std::string_view FIRST_BADGE = "_firstBadge", REWARDS_BUBBLE = "_rewardsBubble";

const PopupClasses::Entry ENTRY{"RaceEventMainPopup", [](const PopupContext&) -> rt::Ref<BaseUIBuilderPopup> {
                                    return RaceEventMainPopupFactory().getMainPopup();
                                }};

std::string withNumber(std::string text, int number) {
    return rt::StringUtil::replaceAll(text, "{0}", std::to_string(number));
}

void goOnAfterRound(RaceRoundWithBots& round) {
    if (!round.isCurrent()) return;
    const int place = round.getPlayerPosition();
    round.finish();
    if (round.isLastRound())
        rt::make<RaceEventFinishedPopup>(place < PODIUM_SIZE ? std::nullopt : std::optional(place))
            ->pushToQueue();
    else
        rt::make<RaceEventStartRacePopup>()->pushToQueue();
}

void payAndGoOn(RaceRoundWithBots& round, int place) {
    if (!round.isCurrent()) return;
    RaceEventRewardsController().payRace(place);
    const Rewards prizes = UnseenPrizes::goodsOf(RaceEventRewardsController::PRIZE);
    if (!prizes.empty())
        rt::make<RewardsPopup>(prizes, [] {
            UnseenPrizes::forget(RaceEventRewardsController::PRIZE);
        })->insertFirstInQueue();
    goOnAfterRound(round);
}

}  // namespace

rt::Ref<RaceEventMainPopup> RaceEventMainPopupFactory::getMainPopup() const {
    if (RaceEventConfigVO::get()->startRaceImprovements) return rt::make<RaceEventMainPopupHMVariant>();
    return rt::make<RaceEventMainPopupHMDefault>();
}

// Gives the player their selected avatar; the bots get the others.
static RaceEventPersistence& withThePlayersFace() {
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    const AvatarsManager& avatars = Singleton::avatarsManager();
    if (avatars.enabled() && !avatars.selectedId().empty()) race.setPlayerAvatar(avatars.selectedPortrait());
    return race;
}

RaceEventMainPopup::RaceEventMainPopup()
    : UIBuilderPopup(NAME, RaceEventConfigVO::get()->layouts.mainPopup), _race(withThePlayersFace()),
      _config(RaceEventConfigVO::get()), _avatarSelector(_config->avatars, _race, rt::runtime().random()) {}

void RaceEventMainPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    _lanes->bind(b);
    b.need("playButton", _playButton);
    b.need("playBtnText", _playBtnText);
    b.need("exitButton", _exitButton);
    b.need("helpButton", _helpButton);
    b.need("offlineButton", _offlineButton);
    b.need("toolsButton", _toolsButton);
    b.need("levelCounter", _levelCounter);
    b.need("time", _time);
    b.need("clock", _clock);
    b.need("levels", _levels);
    b.need("description", _description);
}

void RaceEventMainPopup::init() {
    UIBuilderPopup::init();
    const auto showConnection = [this] { _offlineButton->setVisible(!NETWORK.isNetworkAvailable()); };
    on(bus(), NotificationType::NETWORK_STATUS_CHANGED, showConnection);
    showConnection();

    for (ContainerButton* button : {_playButton, _exitButton, _helpButton}) button->useTracking = false;
    tap(_playButton, [this] { onPlayButton(); });
    tap(_exitButton, [this] {
        trackButton("exit");
        closePopUp();
    });
    tap(_helpButton, [this] {
        trackButton("help");
        rt::make<RaceEventIntroPopup>(RaceEventIntroPopup::Occasion::Help)->displayPopUp();
    });
    tap(_offlineButton, [] { showRaceNotice("race_event_offline_tooltip"); });
    tap(_toolsButton,
        [this] { rt::make<RaceEventToolsPopup>(_race, _instance.amountOfLevels)->displayPopUp(); });
    _toolsButton->setVisible(Singleton::user().devMenusEnabled());
    for (int place = 0; place < PODIUM_SIZE; ++place)
        tap(&_lanes->medal(place), [this, place] {
            if (place != FIRST_PLACE || !_isTutorialRunning) openRewardsOfPlace(place);
        });

    playLayoutTweens("onOpen");
    _lanes->measure();
    _description->setText(withNumber(localized("race_event_objective"), _instance.amountOfLevels));
    setPlayable(false);
    startCountdown();
    showCount(_race.getUserLevelsBeatenSeen());
}

void RaceEventMainPopup::startCountdown() {
    _countdown = rt::make<TextFieldTimerUtil>(rt::Milliseconds(_instance.endTime), DEVICE_TIME);
    if (!_instance.countsDown(double(DEVICE_TIME.getTime())) || RaceEventSetup().isDecided()) {
        _clock->setVisible(false);
        return _levels->setX((_clock->x() + _levels->x()) / 2);
    }
    _countdown->setTextToDisplayOnEndTimer(localized("race_event_overtime"));
    _countdown->addTextField(*_time, TextFieldTimerUtil::Format::Simplified);
}

void RaceEventMainPopup::setActiveInstance() {
    if (const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance())
        _instance = *instance;
}

void RaceEventMainPopup::createRaceRound() {
    setActiveInstance();
    const TimeBotCreator bots(*RaceEventBotsConfigVO::get(), *raceStrategies(), _race, _avatarSelector,
                              rt::runtime().random());
    _round = std::make_shared<RaceRoundWithBots>(_race, bots, *raceStrategies(), _instance);
}

RaceLanes::Progress RaceEventMainPopup::progress() const {
    RaceLanes::Progress shares{};
    for (const auto& racer : _round->racers())
        if (racer->getRacerId() < RaceLanes::COUNT)
            shares[racer->getRacerId()] = racer->getProgressInPercentage();
    return shares;
}

void RaceEventMainPopup::showRound() {
    _levelsSeen = _race.getUserLevelsBeatenSeen();
    _lanes->showAvatars(*_round);
    _lanes->show(progress());
    _lanes->setMedals(_round->getPositions());
    _round->updateProgress();
    _playButton->setVisible(!_round->hasEnded());
    _playBtnText->setText(localized("event_bnb_key_go"));
}

void RaceEventMainPopup::animateProgress() {
    const RaceEventConfigVO::AnimParams& times = _config->animParams;
    const RaceLanes::Pace pace{times.playerAnimProgressDuration, times.botAnimProgressDuration};
    _lanes->sailTo(progress(), pace);
    _lanes->setMedals(_round->getPositions(), pace);
    stepCounter(_levelsSeen, _race.getUserLevelsBeaten(), times.playerAnimProgressDuration);
    if (_levelsSeen < _race.getUserLevelsBeaten()) {
        playSound("sfx_race_sail");
        if (_round->racers()[PLAYER_RACER_ID]->hasFinished())
            after(times.playerAnimProgressDuration, [] { playSound("sfx_race_horn"); });
    }
    after(times.delayedCallsDuration, [this] {
        if (isClosing()) return;
        _lanes->startBubbles();
        _playButton->setVisible(!_round->hasEnded());
        if (!_round->hasEnded()) return setPlayable(true);
        after(FINISH_SECONDS, [this] {
            if (!isClosing()) finishRound();
        });
    });
}

void RaceEventMainPopup::setPlayable(bool playable) {
    for (ContainerButton* button : {_playButton, _exitButton, _helpButton}) button->setTouchable(playable);
    _backKey = playable && !_isTutorialRunning ? BackKey::Closes : BackKey::Ignored;
}

// ---- the number of levels won ----

void RaceEventMainPopup::showCount(int levels) {
    _levelCounter->setText(std::to_string(levels) + " / " + std::to_string(_instance.amountOfLevels));
}

void RaceEventMainPopup::stepCounter(int from, int to, double seconds) {
    if (from == to) return;
    const int steps = std::abs(to - from), way = to > from ? 1 : -1;
    const double pause = seconds / steps;
    for (int step = 1; step <= steps; ++step)
        after((step - 1) * pause, [this, count = from + step * way, pause] {
            showCount(count);
            playSound("sfx_race_level");
            rt::Container& counter = *_levelCounter->parent();
            counter.setScale(1.15f);
            tween(counter, pause).scale(1);
        });
}

// ---- the end ----

void RaceEventMainPopup::finishRound() {
    const int place = _round->getPlayerPosition();
    if (place < PODIUM_SIZE)
        rt::make<RaceEventPodiumPopup>(place, [round = _round, place] {
            payAndGoOn(*round, place);
        })->insertFirstInQueue();
    else
        goOnAfterRound(*_round);
    closePopUp();
}

// ---- the prizes ----

void RaceEventMainPopup::openRewardsOfPlace(int place) {
    const Rewards prizes = RaceEventRewardsController().getRewards(_race.getUserWinStreak(), place);
    _tooltip = add<RewardsTooltip>(prizes, _lanes->medal(place), 0.f,
                                   _isTutorialRunning ? RewardsTooltip::Closing::ByOwner
                                                      : RewardsTooltip::Closing::ByItself);
    _isTutorialRunning = false;
    if (_playButton->touchable()) _backKey = BackKey::Closes;
}

// Orlo points at the winner's medal, and the player taps it. Then Orlo explains the prizes.
void RaceEventMainPopup::startTutorialIfNew() {
    if (_race.getTutorialSeen() || (_round && _round->hasEnded())) return;
    _isTutorialRunning = true;
    _backKey = BackKey::Ignored;
    const auto showPrizes = [this] {
        openRewardsOfPlace(FIRST_PLACE);
        after(RewardsTooltip::SECONDS, [this] { explainPrizes(); });
    };
    DioramaTutorialStep::Script medal = raceNotice("race_event_ftue_4");
    medal.objectToHighlight = medal.touchableObject = FIRST_BADGE;
    medal.animatedHandData = TutorialHand::Data{.scale = 0.8f, .offsetX = 78, .offsetY = 84};
    rt::make<DioramaTutorialStep>(std::move(medal), guarded(showPrizes))
        ->execute(DioramaTutorialStep::Show::AtOnce);
}

void RaceEventMainPopup::explainPrizes() {
    DioramaTutorialStep::Script prizes = raceNotice("race_event_ftue_5");
    prizes.objectToHighlight = REWARDS_BUBBLE;
    rt::make<DioramaTutorialStep>(std::move(prizes), guarded([this] {
                                      _race.setTutorialSeen(true);
                                      _tooltip.with([](RewardsTooltip& tooltip) { tooltip.animateOut(); });
                                  }))
        ->execute(DioramaTutorialStep::Show::AtOnce);
}

// ---- a race that begins with the popup ----

void RaceEventMainPopupHMDefault::init() {
    RaceEventMainPopup::init();
    showRound();
}

void RaceEventMainPopupHMDefault::postInit() {
    startTutorialIfNew();
    animateProgress();
}

void RaceEventMainPopupHMDefault::onPlayButton() {
    trackButton("play");
    playLevel ? playLevel() : DisplayPreGamePopupUI(Singleton::user().unlockedLevelId()).displayPopup();
    closePopUp();
}

// ---- a race that the player starts ----

void RaceEventMainPopupHMVariant::init() {
    setActiveInstance();
    RaceEventMainPopup::init();
    if (_raceStarted) {
        createRaceRound();
        return showRound();
    }
    _lanes->show({});
    _lanes->hideRivals(_race.getPlayerAvatar(), _config->hiddenAvatarAsset);
    _lanes->startBubbles();
    _playBtnText->setText(localized("race_event_startrace"));
    setPlayable(true);
    on(*_countdown, TextFieldTimerUtil::TIMER_COMPLETE, [this] {
        if (_raceStarted || isClosing()) return;
        rt::make<RaceEventFinishedPopup>()->insertFirstInQueue();
        closePopUp();
    });
}

void RaceEventMainPopupHMVariant::postInit() {
    _waiting = &add<LoadingOverlay>();
    _waiting->setLoadingWheel(determineScale(), *_sprite);
    if (_raceStarted)
        animateProgress();
    else
        _lanes->setMedals({0, 1, 2, 3, 4});
    startTutorialIfNew();
}

void RaceEventMainPopupHMVariant::onPlayButton() {
    trackButton("play");
    if (_raceStarted) return closePopUp();
    _raceStarted = true;
    _waiting->showLoadingWheel();
    setPlayable(false);
    bus().send(NotificationType::BADGE_UPDATE_NOTIFICATION_MARK);
    after(START_SECONDS, [this] {
        if (!isClosing()) revealRivals();
    });
}

void RaceEventMainPopupHMVariant::revealRivals() {
    _waiting->hideLoadingWheel();
    createRaceRound();
    _lanes->setMedals(_round->getPositions());
    _round->updateProgress();
    _playBtnText->setText(localized("event_bnb_key_go"));
    playSound("sfx_race_horn");
    _lanes->revealRivals(*_round, guarded([this] { setPlayable(true); }));
}

}  // namespace game
