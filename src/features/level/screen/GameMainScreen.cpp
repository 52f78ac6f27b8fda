#include "features/level/screen/GameMainScreen.h"

#include "data/Log.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/level/boosters/BoosterManager.h"
#include "features/level/boosters/BoostsElement.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/level/round/BoardLink.h"
#include "features/level/round/BoardService.h"
#include "features/level/screen/BatchDisplay.h"
#include "features/level/screen/CalloutLettering.h"
#include "features/level/screen/GameMainScreenController.h"
#include "features/level/screen/LemurElement.h"
#include "features/level/screen/LevelDevTools.h"
#include "features/level/screen/LevelEndRouting.h"
#include "features/level/screen/LevelLoader.h"
#include "features/level/screen/LevelScenery.h"
#include "features/level/screen/Scoreboard.h"
#include "features/level/screen/SkipButtonPopup.h"
#include "features/level/screen/SpeedKingElement.h"
#include "features/level/tuning/DTSClient.h"
#include "features/level/tuning/HMPIDController.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "features/promotions/CRMManager.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/FirstTryWinConfigVO.h"
#include "features/story/Narrative.h"
#include "features/story/seasonal/SeasonalNarrativeTokenCounterElement.h"
#include "features/tutorial/FtueLocator.h"
#include "features/tutorial/TutorialManager.h"
#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/touch/Input.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/AdjustManager.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoardNotifications.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/GameCommandDispatcher.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/ThemeManager.h"
#include "services/device/PlatformUtil.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/ShuffleEffect.h"
#include "ui/cast/LevelCast.h"
#include "ui/cast/fanfare/AbstractFanfareView.h"
#include "ui/phone/PhoneSheet.h"
#include "ui/popups/CalloutText.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr rt::Logger LOG = rt::getLogger("GameMainScreen");

// True while a popup, the phone's own dialog or an animation keeps the player busy, or is about to.
bool isCovered() {
    return !FLPopUpManager::getAllPopUps().empty() || FLPopUpManager::queueLength() > 0 ||
           Singleton::crmManager().hasPopup() || PhoneSheet::isAsking() || rt::runtime().input().locked() ||
           Singleton::eventRewardManager().isShowing();
}

}  // namespace

GameMainScreen* GameMainScreen::instance() {
    RootScreen* root = Singleton::uiManager().rootScreen();
    return root ? dynamic_cast<GameMainScreen*>(root->navigator().activeScreen()) : nullptr;
}

rt::Ref<rt::DisplayObject> RootScreen::makeLevelScreen(const LevelDef& level) {
    return rt::make<GameMainScreen>(level);
}

bool RootScreen::startOnTheLevelScreen(const LevelDef& level, bool replay) {
    GameMainScreen* playing = GameMainScreen::instance();
    if (playing) playing->startLevel(level, replay);
    return playing;
}

Board& GameMainScreen::board() const {
    return _link->controller().board();
}

HMPIDController& GameMainScreen::tuning() const {
    return *_tuning;
}

void GameMainScreen::initialize() {
    Singleton::tutorialManager().complete(TutorialManager::QUEST);
    _wasAtEndOfContent = Singleton::user().isUserAtEOC();
    _link = rt::make<BoardLink>();
    on(*_link, BoardLink::WIN_CALLOUT,
       [this] { showTextSlider("callout_snorkinsweet", {.showShadow = true}); });
    on(*_link, BoardLink::END_SLIDER, [](const EndSlider& slider) {
        Singleton::popupFlowManager().showEndGameSlider(rt::Name::of(slider.type), slider.levelId);
    });
    on(Singleton::gameCommandDispatcher(), GameCommandEvent{"autoplay"},
       [this] { _link->setAutoplay(true); });
    startLevel(_level, false);
}

void GameMainScreen::layout(rt::Size box) {
    if (!_scenery) return;
    _scenery->fitInto(box);
    ThemeManager& theme = Singleton::themeManager();
    theme.gameWindowDecorRemove();
    theme.gameWindowDecorAdd(
        _scenery->counterGlobalHeight(), &_scenery->layer(LevelScenery::LAYER_CUSTOMERS_FRONT),
        gameMode() == "boss_battle" ? ThemeManager::Scene::BossBattle : ThemeManager::Scene::Counter);
}

void GameMainScreen::ending() {
    if (_link) {
        bus().send(GameLoopEvent::FINALIZE_MOVE);
        clearRound();
        _link->controller().reset();
        if (!Singleton::narrativeManager().switchedOn()) LevelLoader::enqueueVignettesAfter(_level);
    }
    Screen::ending();
}

// ---- the start ----

void GameMainScreen::startLevel(const LevelDef& level, bool replay) {
    const bool artIsLoaded = replay && _scenery && level.numericId == _level.numericId;
    clearRound();
    _level = level;
    _winBooked = false;

    User& user = Singleton::user();
    if (user.unlockedLevelId() == 1 && FirstTryWinConfigVO::get()->minLevel <= 1)
        user.setFeatureData("FirstTryWin", "user1stTryWinLevel", user.unlockedLevelId());
    if (!Singleton::narrativeManager().switchedOn()) LevelLoader::enqueueVignettesAfter(_level);
    if (_level.numericId == 2) Singleton::service<AdjustManager>().onEntrance();

    try {
        _cast = rt::make<LevelCast>(BoardService::instance().planOf(_level));
    } catch (const rt::LoadError& error) {
        return giveUp(error.what());
    }
    _tuning = rt::make<HMPIDController>(_level, board(), PIDConfigVO::get());
    BoardService::instance().dts = {};
    if (LevelEndRouting::mayBeTuned(_level)) makeLevelStartDTSCall();

    if (artIsLoaded) return onLevelLoaded();
    _loader = rt::make<LevelLoader>();
    _loader->load(_level, *_cast, _round.guarded([this] { onLevelLoaded(); }));
}

void GameMainScreen::clearRound() {
    _round.end();
    _callout.with([](CalloutText& callout) { callout.dispose(); });
    _skipButton.with([](SkipButtonPopup& button) { button.dismiss(); });
    _card.with([](BaseUIBuilderPopup& card) { card.closePopUp(); });
    _loader = nullptr;
    _controller = nullptr;
    _cast = nullptr;
    _tuning = nullptr;
    _tuningClient = nullptr;
    if (_scenery) std::exchange(_scenery, nullptr)->dispose();
    if (_overlay) std::exchange(_overlay, nullptr)->dispose();
    _view = nullptr;
    _scoreboard = nullptr;
    _boosterBar = nullptr;
    _lemur = nullptr;
    _devTools = nullptr;
}

// The response is ignored once the board has started: the moves must not change while the player plays.
void GameMainScreen::makeLevelStartDTSCall() {
    _tuningResponse = _round.once(bus(), DTS_RESPONSE_RECEIVED, [this](const DTSValuesVO& values) {
        BoardService::instance().dts = values.analyticsObject;
        if (values.setsMoves()) setMoveLimit(values.moveCountInt);
        _tuning->applyServerValues(values);
    });
    _tuningClient = rt::make<DTSClient>(bus(), *DtsConfigVO::get());
    _tuningClient->roundStart(_level.numericId, _level.moves(), _tuning->pidLevelDef());
}

void GameMainScreen::setMoveLimit(int moves) {
    if (_scenery && !board().limit.empty()) board().limit.front().value += moves - _level.moves();
    _level.setMoves(moves);
    updateUI();
}

void GameMainScreen::onLevelLoaded() {
    SessionFlagsVO& session = Singleton::sessionFlags();
    if (session.aiMode) session.keepAIRunning = true;
    if (session.aiMode && session.aiManyMode) {
        _overlay = &add<BatchDisplay>(_level);
        return;
    }
    try {
        _link->loadLevel(_level);
        buildDisplay();
    } catch (const rt::LoadError& error) {
        return giveUp(error.what());
    }
    if (PlatformUtil::getPlatform() != PlatformUtil::PLATFORM_DESKTOP)
        Singleton::adVideoManager().loadInterstitial();
    listenToTheRound();
    bus().send(SCREEN_INVALIDATED);
    bus().send(LEVEL_LOADED);
    LevelEndRouting::noteLevelStart(_level);

    _round.after(0.5, [this] {
        _round.once(bus(), START_GAME_SLIDER_END, [this] { onStartSliderEnd(); });
        Singleton::popupFlowManager().showLevelStartSlider(_level);
    });
}

void GameMainScreen::giveUp(const char* reason) {
    LOG.error("Level %d cannot be played: %s", _level.numericId, reason);
    _round.after(0, [] {
        bus().send(EXIT_GAME);
        Singleton::popupFlowManager().showLevelUnavailablePopup();
    });
}

void GameMainScreen::buildDisplay() {
    _scenery = &add<LevelScenery>(gameMode(), LevelLoader::placeOf(_level));
    _overlay = &add<rt::Container>();
    _scoreboard = &_scenery->layer(LevelScenery::LAYER_TOP_UI).add<Scoreboard>(board());
    _view = &_scenery->boardContainer().add<GameView>(_link->controller());
    _view->setName("board");
    _scenery->fitBoard({float(_level.width), float(_level.height)});
    _view->liftEffectsTo(_scenery->layer(LevelScenery::LAYER_GAMEBOARD_EFFECTS));
    _view->setMovesCounter(_scoreboard->movesLeft());
    _cast->show(board(), _view->coordinateContainer(), _scenery->castLayers(), _scenery->counterPlaces());
    _controller = rt::make<GameMainScreenController>(*this);
    addBoosterBar();
    addHelpers();
    LevelLoader::loadRewardSetsOfEvents();
    updateUI();
    invalidate();
}

void GameMainScreen::addBoosterBar() {
    BoosterManager::instance().showOn(*_view);
    _boosterBar = &_scenery->onTheTable().add<BoostsElement>(
        BoostsElement::stockFor(_level.findData("unlimited_booster")), _level.boosters);
}

void GameMainScreen::addHelpers() {
    rt::Container& top = _scenery->layer(LevelScenery::LAYER_TOP_UI);
    const Config<QoLConfigVO> comforts = QoLConfigVO::get();
    if (comforts->lemurEnable() && _level.numericId >= comforts->lemurMinLevel())
        _lemur = &_overlay->add<LemurElement>();
    if (Singleton::user().devMenusEnabled()) _devTools = &_overlay->add<LevelDevTools>(*this);

    if (!RoundRecord::current().isMainLevel) return;
    if (!Singleton::seasonalNarrativeManager().isCurrentSeasonalSeasonActive()) return;
    auto& tokens =
        top.add<SeasonalNarrativeTokenCounterElement>(SeasonalNarrativeTokenCounterElement::Counts::Temporal);
    tokens.setPosition(LevelScenery::WIDTH * 0.76f,
                       tokens.height() * 0.72f);  // between the moves and the settings button
}

void GameMainScreen::listenToTheRound() {
    _round.on(bus(), BoardEventType::SCORE_CHANGE, [this](int score) {
        _scoreboard->showScore(score);
        _scenery->setBannerText(Singleton::textManager().getText("hud_score", score));
        if (_devTools) _devTools->update();
    });
    _round.on(bus(), BoardEventType::MOVE, [this](int left) {
        _scoreboard->showMoves(left);
        if (_devTools) _devTools->update();
    });
    _round.on(bus(), GAME_MODE_BOSS_ATTACK, [this] {
        updateUI();
        Singleton::uiManager().shakeScreen(0.01, 1);
    });
    _round.on(bus(), LEMUR, [this](const rt::Value& data) {
        if (_lemur && !board().matchManager().complete()) _lemur->tryToComeOut(data["movesLeft"].toInt());
    });
    _round.on(bus(), BoardEventType::SHUFFLING, [this](bool noMoves) { onShuffling(noMoves); });
    _round.on(bus(), CURRENT_BOOSTER_CHANGE, [this] { showHowToAim(); });
    _round.on(bus(), TUTORIAL_PREVENT_INPUT, [this] { _scenery->boardContainer().setTouchable(false); });
    _round.on(bus(), TUTORIAL_ALLOW_INPUT, [this] { _scenery->boardContainer().setTouchable(true); });

    _round.on(bus(), BEFORE_FAIL_GAME, [this] {
        if (Singleton::sessionFlags().aiMode) {
            rt::stopAllTweens();
            return Singleton::popupFlowManager().showLevelResultData(false);
        }
        showTextSlider("text_oom");
        _round.after(2, [this] { LevelEndRouting::offerMoreMoves(_level); });
        whenNothingFollows([this] { LevelEndRouting::offerMoreMoves(_level); });
    });
    _round.on(bus(), GAME_STATE_CHANGED, [this] {
        if (board().matchManager().playing()) _emptyBoardWatch.cancel();  // the player has got more moves
        bookWinOnce();
    });
    _round.on(bus(), COMPLETE_GAME, [this] { onCompleteGame(); });
    _round.on(bus(), FAIL_GAME, [this] { onFailGame(); });
}

void GameMainScreen::onStartSliderEnd() {
    _scenery->raiseShutter();
    SoundNotification::play(Sounds::SOUND_GARAGE_DOOR);
    bus().send(START_GAME_MUSIC);
    Singleton::lifeManager().setUserLostALife(false);

    const rt::Ref<BaseUIBuilderPopup> card = FtueLocator::getFTUE(_level.numericId);
    if (!card) return slideBoardIn();
    _card = card;
    _round.once(bus(), START_GAME_SLIDER_END_CALLBACK, [this] {
        _cardWatch.cancel();
        slideBoardIn();
    });
    _cardWatch = _round.every(0.2, [this] {  // a card that is dropped from the queue sends no message
        if (!_card) bus().send(START_GAME_SLIDER_END_CALLBACK);
    });
    card->pushToQueue();
}

void GameMainScreen::slideBoardIn() {
    _scenery->slideBoardIn();
    _round.after(LevelScenery::BOARD_ARRIVAL_SECONDS, [this] { startBoard(); });
}

void GameMainScreen::startBoard() {
    _tuningResponse.cancel();
    // A quick tap must not spoil the swap that a tutorial is about to show.
    if (Singleton::tutorialManager().started()) bus().send(TUTORIAL_PREVENT_INPUT);
    _round.after(0.3, [held = Singleton::tutorialManager().started()] {
        if (held) bus().send(TUTORIAL_ALLOW_INPUT);
        bus().send(BoardEventType::BOARD_SLIDE_IN_COMPLETE);
    });
    _link->start();
    if (_devTools) _devTools->addMenu();
}

// ---- in play ----

void GameMainScreen::updateUI() {
    if (!_scoreboard) return;
    _scoreboard->showScore(board().score());
    _scoreboard->showMoves(board().matchManager().moveLeft());
    _boosterBar->update();
    if (_devTools) _devTools->update();
}

double GameMainScreen::getCurrentLevelCompletionPercentage() const {
    constexpr std::string_view COUNTING_MODES[] = {"order_fulfillment", "clear_tiles", "collect_target",
                                                   "dig"};
    if (!_scenery) return 0;
    if (!std::ranges::count(COUNTING_MODES, gameMode()))
        return 100 * board().objectiveManager().calculateGoalsRemainingRatio();

    double done = 0, wanted = 0;
    for (const LevelRequirementDef& goal : board().goals) {
        done += goal.current;
        wanted += goal.value;
    }
    return wanted > 0 ? 100 * done / wanted : 0;
}

void GameMainScreen::showTextSlider(std::string_view key, Callout how) {
    if (!_scenery) return;
    _callout.with([](CalloutText& last) { last.dispose(); });
    const auto callout = rt::make<CalloutText>(rt::Texture());
    callout->setContent(letterCallout(Singleton::textManager().getText(key)));
    callout->repeatDelay = how.staySeconds;
    callout->displayPopUp();
    _callout = callout;
    if (how.showShadow) _scenery->dimBoard();
}

void GameMainScreen::showHowToAim() {
    const AbstractBooster* tool = BoosterManager::instance().currentBooster();
    const std::string key = tool ? "aim_" + std::string(tool->type) : "";
    TextManager& texts = Singleton::textManager();
    _scenery->showLine(texts.hasKey(key) ? texts.getText(key) : "");  // some boosters need no target
}

void GameMainScreen::onShuffling(bool noMoves) {
    if (!noMoves) return;
    const int pieces = Singleton::gameController().board().boardMoveMaker().getShuffleObjects().size();
    showTextSlider("text_no_matches", {.staySeconds = ShuffleEffect::totalDuration(pieces)});
    static constexpr rt::Point BELOW_THE_SHAKER{0, 215};
    _callout.with([this](CalloutText& callout) {
        callout.setY(_scenery->boardContainer().localToGlobal(BELOW_THE_SHAKER).y);
    });
    SoundNotification::play(Sounds::SOUND_VOICE_NO_MATCHES);
}

// ---- the end ----

void GameMainScreen::showJamSlider() {
    const bool starsGoByAttempt = FirstTryWinConfigVO::get()->enabled;
    SoundNotification::play(Sounds::SOUND_VOICE_TIER_BONUS);
    _scenery->undimBoard();
    if (!starsGoByAttempt) _round.after(0.5, [this] { _scenery->slideScoreBannerIn(); });
    _round.after(1.5, [] { bus().send(END_GAME_ANIMATION_COMPLETE); });
    rt::Container& top = starsGoByAttempt ? offerToSkip() : *_overlay;
    if (QoLConfigVO::get()->speedKingEnabled()) offerSpeedUp(top);
}

rt::Container& GameMainScreen::offerToSkip() {
    const auto button =
        rt::make<SkipButtonPopup>(_round.guarded([this] { board().matchManager().skipFanfare(); }));
    button->displayPopUp();
    _skipButton = button;
    _round.once(bus(), END_LEVEL,
                [this] { _skipButton.with([](SkipButtonPopup& shown) { shown.dismiss(); }); });
    return *button;
}

// The speed-up ends with the celebration; the popups with the result keep their usual pace.
void GameMainScreen::offerSpeedUp(rt::Container& top) {
    const rt::Weak<SpeedKingElement> offer = top.add<SpeedKingElement>();
    _round.after(0, [this, offer] {
        const AbstractFanfareView* fanfare = _cast->fanfareView();
        offer.with(
            [&](SpeedKingElement& shown) { shown.setArmature(fanfare ? fanfare->armature() : nullptr); });
    });
    _round.once(bus(), END_LEVEL, [offer] {
        offer.with([](SpeedKingElement& shown) {
            shown.stop();
            shown.dispose();
        });
    });
}

void GameMainScreen::showClosingTime() {
    if (!_scenery) return;
    _scenery->dimBoard();
    _cast->sendCustomersHome();
}

void GameMainScreen::whenNotPaused(rt::Action action) {
    if (!board().paused) return action();
    _waitForResume = _round.everyFrame([this, action = std::move(action)](double) {
        if (board().paused) return;
        _waitForResume.cancel();
        action();
    });
}

void GameMainScreen::bookWinOnce() {
    if (board().matchManager().complete() && !std::exchange(_winBooked, true))
        LevelEndRouting::bookWin(_level, _wasAtEndOfContent);
}

// The message may come from the slider of an earlier attempt, so this checks that the board is really won.
// LevelEndRouting may leave this screen, so the board is cleared first.
void GameMainScreen::onCompleteGame() {
    if (!board().matchManager().complete()) return;
    if (Singleton::sessionFlags().aiMode) rt::stopAllTweens();
    bookWinOnce();
    const LevelResult result{_level, board().score(), board().getStars()};
    tearDownLevel();
    LevelEndRouting::afterWin(result);
}

void GameMainScreen::onFailGame() {
    if (Singleton::sessionFlags().aiManyMode || board().matchManager().complete()) return;
    tearDownLevel();
    LevelEndRouting::afterLoss(_level);
}

void GameMainScreen::tearDownLevel() {
    _round.end();
    _controller = nullptr;
    _scenery->undimBoard();
    _tuning->reset();
    board().resetForSkip();
    board().matchManager().removeDelayedRunEndGameBonusListener();
    LevelEndRouting::noteLevelEnd();
    whenNothingFollows([mapComesFirst = true]() mutable {
        if (std::exchange(mapComesFirst, false) && Singleton::eventManager().returnToFlowMap()) return;
        bus().send(EXIT_GAME);
        bus().send(BACK_TO_MAP);
    });
}

// After a round, players can only go on through a popup. If none appears for some seconds, this calls
// `leadOn`, so that they are not stuck.
void GameMainScreen::whenNothingFollows(rt::Action leadOn) {
    constexpr int PATIENCE_SECONDS = 5;
    _emptyBoardWatch = _round.every(1, [this, leadOn = std::move(leadOn), secondsEmpty = 0]() mutable {
        secondsEmpty = isCovered() ? 0 : secondsEmpty + 1;
        if (secondsEmpty < PATIENCE_SECONDS) return;
        secondsEmpty = 0;
        LOG.error("Nothing followed level %d", _level.numericId);
        leadOn();
    });
}

}  // namespace game
