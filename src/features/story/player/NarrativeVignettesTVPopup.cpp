#include "features/story/player/NarrativeVignettesTVPopup.h"

#include "data/StringUtil.h"
#include "features/quests/GenericQuestManager.h"
#include "features/story/Narrative.h"
#include "features/story/NarrativeScreen.h"
#include "features/story/player/CliffhangerBars.h"
#include "features/story/player/NarrativeVignettes.h"
#include "features/story/player/NarrativeVignettesElement.h"
#include "features/story/popups/NarrativeCompleteRewardsPopup.h"
#include "runtime/touch/Touch.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/device/PlatformUtil.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace NotificationType;
using rt::Property;
using rt::StringUtil::replace;

constexpr double SLIDE_SECONDS = 0.2, CARD_UP_SECONDS = 0.25, CARD_DOWN_SECONDS = 0.8;
constexpr float DARKENING = 0.7f;
constexpr std::string_view SOUND_OVERTURE = "hm_jingle_story_overture",
                           SOUND_CURTAIN = "hm_sfx_story_curtain",
                           SOUND_CLIFFHANGER = "hm_sfx_story_cliffhanger", SOUND_PAID = "hm_sfx_story_paid";

std::string twoDigits(int number) {
    return replace(number < 10 ? "0%v0" : "%v0", number);
}

}  // namespace

NarrativeVignettesTVPopup::NarrativeVignettesTVPopup(rt::Ref<NarrativeVignettes> controller,
                                                     NarrativeScreen& page)
    : UIBuilderUIElement(NAME, "narrative_vignettes_tv", Scaling::ToParent),
      _controller(std::move(controller)), _page(page) {}

void NarrativeVignettesTVPopup::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("vignetteScreenPlaceholder", _vignetteScreenPlaceholder);
    b.need("backgroundPlaceHolder", _backgroundPlaceHolder);
    b.need("fakeMask", _fakeMask);
    b.need("dvdHolder", _dvdHolder);
    b.need("displayOpen", _displayOpen);
    b.need("displayClose", _displayClose);
    b.need("displayLoading", _displayLoading);
    b.need("displayEpisode", _displayEpisode);
    b.need("displayEpisodeText1", _displayEpisodeText1);
    b.need("displayEpisodeText2", _displayEpisodeText2);
    b.need("tvInterference", _tvInterference);
    for (auto strip = _strips.begin(); const char* name : {"1a", "2a", "2b", "3a", "3b", "4a", "4b"})
        b.need(std::string("interference").append(name), *strip++);
    b.need("tvBlackOverlay", _tvBlackOverlay);
    b.need("transitionOverlay", _transitionOverlay);
    b.need("seasonText", _seasonText);
    b.need("episodeText", _episodeText);
    b.need("episodeNameText", _episodeNameText);
    b.need("ctaOverlay", _ctaOverlay);
    b.need("topHUDPlaceholder", _topHUDPlaceholder);
    b.need("bottomHUDPlaceholder", _bottomHUDPlaceholder);
    b.need("tapAnywhere", _tapAnywhere);
    b.need("devText", _devText);
}

void NarrativeVignettesTVPopup::build() {
    UIBuilderUIElement::build();
    bus().send(NARRATIVE_FORCE_CLOSE);
}

NarrativeSeason& NarrativeVignettesTVPopup::season() const {
    return _controller->narrativeSeason();
}

// The story player may be open while home shows another page. Then it must make no sound.
bool NarrativeVignettesTVPopup::isOnShow() const {
    return _page && _page.get()->isShown();
}

void NarrativeVignettesTVPopup::sound(std::string_view name) const {
    if (isOnShow()) playSound(name);
}

// ---- setting up ----

void NarrativeVignettesTVPopup::init() {
    const rt::Rect stage = _backgroundPlaceHolder->localBounds();
    _fakeMask->setClipRect(_backgroundPlaceHolder->boundsIn(*_fakeMask));
    _background = &_backgroundPlaceHolder->add<rt::Image>();
    _background->setBox(stage.size());
    _background->alignPivot();
    _ctaOverlay->setTouchable(false);
    for (rt::DisplayObject* unseen : std::initializer_list<rt::DisplayObject*>{
             _background, _ctaOverlay, _tvBlackOverlay, _transitionOverlay, _tapAnywhere})
        unseen->setAlpha(0);
    _tvInterference->setVisible(false);
    _interference = rt::make<NarrativeInterferenceAnimation>(*_tvInterference, _strips);

    const float barWidth = _topHUDPlaceholder->width();
    _topHUD = &_topHUDPlaceholder->add<NarrativeTopHUD>([this] { onExit(); }, *_controller);
    _topHUD->scaleToWidth(barWidth);
    _topHUD->setVisible(false);
    listen();

    Singleton::narrativeManager().noteNewContentAsSeen();
    NarrativeManager& manager = _controller->manager();
    const bool needsIntro =
        manager.currentSeasonId() != season().id || !season().isStarted() || PlatformUtil::isAndroid();
    if (needsIntro && !season().isSeasonal()) manager.setCurrentSeasonId(season().id);
    showDevText();
    needsIntro ? introSFX() : initVignette();
}

void NarrativeVignettesTVPopup::listen() {
    on(*this, rt::TAPPED, [this] {
        if (!_waiting && !_scrolling) nextTransition();
    });
    on(bus(), START_SCROLLING_SCREEN, [this] { _scrolling = true; });
    on(bus(), END_SCROLLING_SCREEN, [this] { _scrolling = false; });
    on(bus(), NARRATIVE_FORCE_CLOSE, [this] { leave(Leaving::ForANewerPlayer); });
    on(bus(), NARRATIVE_SEASON_SCREEN_CHANGE_TAB, [this](const std::string& tab) {
        if (tab == "special" && !season().isSeasonal()) onExit();
    });
    on(bus(), DEACTIVATE, [this] { _controller->manager().save(); });
}

void NarrativeVignettesTVPopup::enterAnimation() {
    tween(*_sprite, SLIDE_SECONDS).from(Property::Y, -_sprite->height());
}

void NarrativeVignettesTVPopup::introSFX() {
    showDisplay(_displayOpen);
    sound(SOUND_OVERTURE);
    rt::Timeline& intro = _motion.timeline();
    intro.wait(1).call([this] { showDisplay(_displayClose); }).wait(0.3);
    intro.append(*_dvdHolder, 1).y(DVD_HOLDER_CLOSED_Y_POSITION).ease(rt::ease::Linear);
    intro.wait(0.25).call([this] {
        showDisplay(_displayLoading);
        _displayLoading->setAlpha(0);
        _motion.tween(*_displayLoading, 0.5).alpha(1).ease(rt::ease::BackInOut).endless().yoyo();
        _interference->playAnimation();
    });
    intro.wait(3.5).append(*_tvBlackOverlay, 0.8).alpha(1).ease(rt::ease::CubicIn);
    intro.then([this] {
        _motion.end();
        initVignette();
    });
}

void NarrativeVignettesTVPopup::showDisplay(const rt::DisplayObject* shown) {
    for (rt::DisplayObject* display : {_displayOpen, _displayClose, _displayLoading, _displayEpisode})
        display->setVisible(display == shown);
}

void NarrativeVignettesTVPopup::initVignette() {
    _interference->removeTweens();
    _tvInterference->setVisible(false);
    _dvdHolder->setY(DVD_HOLDER_CLOSED_Y_POSITION);

    const rt::Size stage = _vignetteScreenPlaceholder->localBounds().size();
    _scene = &_vignetteScreenPlaceholder->add<NarrativeVignettesElement>(*_controller, *_background);
    _scene->alignPivot();
    _scene->setSize(stage.width, stage.height);
    startReadingTimer();

    const bool isBetweenEpisodes = season().rewardsClaimed && !season().isComplete();
    if (season().isStarted() && !isBetweenEpisodes) {
        tween(*_backgroundPlaceHolder, CARD_UP_SECONDS).from(Property::Alpha, 0);
        return showCurrentPart();
    }
    _transitionOverlay->setAlpha(1);
    showEpisodeLabel();
    fadeTVToBlackEpisodeChange();
}

// ---- the title card ----

void NarrativeVignettesTVPopup::fadeTVToBlackEpisodeChange() {
    const NarrativeEpisode& episode = *season().episodeToCome();
    _seasonText->setText(season().isSeasonal()
                             ? localized(season().titleKey())
                             : replace("%v0 %v1", localized("narrative_season_generic"), season().id));
    _episodeText->setText(replace("%v0 %v1", localized("narrative_episode_generic"), episode.id));
    _episodeNameText->setText(localized(episode.titleKey()));

    _cardIsUp = true;
    _waiting = false;
    startTapHint();
    playLayoutTweens("titleCard");
    _card.tween(*_transitionOverlay, CARD_UP_SECONDS).alpha(1).then([this] {
        _scene->hideCharacters();
        _card.after(NarrativeSettings::get().episodeIntroTime, [this] { nextTransition(); });
    });
}

void NarrativeVignettesTVPopup::fadeTVToVignetteEpisodeChange(rt::Action then) {
    _cardIsUp = false;
    sound(SOUND_CURTAIN);
    playLayoutTweens("curtainUp");
    tween(*_transitionOverlay, CARD_DOWN_SECONDS).alpha(0).ease(rt::ease::CubicOut).then(std::move(then));
}

// ---- reading ----

void NarrativeVignettesTVPopup::nextTransition() {
    _waiting = true;
    _card.end();
    _hint.end();
    _tapAnywhere->setAlpha(0);
    if (_cardIsUp && !season().isStarted() && !season().rewardsClaimed)
        return fadeTVToVignetteEpisodeChange([this] { showCurrentPart(); });
    if (_controller->narrativeEpisode().isComplete() && !season().rewardsClaimed) return endEpisode();
    if (_controller->isNextPartCTA()) return showCliffhangerOverlay();

    const bool opensAnEpisode = season().rewardsClaimed;
    if (!_controller->nextPart()) return onExit();
    if (opensAnEpisode) _controller->manager().save();
    showCurrentPart();
}

void NarrativeVignettesTVPopup::showCurrentPart() {
    if (_leaving) return;
    if (_cardIsUp) fadeTVToVignetteEpisodeChange(nullptr);
    showEpisodeLabel();
    showDevText();
    _scene->nextTransition(isOnShow() ? VignetteCharacter::Voice::Heard : VignetteCharacter::Voice::Silent);
    startTapHint();
    _waiting = false;
}

void NarrativeVignettesTVPopup::showEpisodeLabel() {
    showDisplay(_displayEpisode);
    const std::string label = season().isSeasonal() ? localized("narrative_display_playing")
                                                    : replace("S%v0 E%v1", twoDigits(season().id),
                                                              twoDigits(season().currentEpisodeId() + 1));
    _displayEpisodeText1->setText(label);
    _displayEpisodeText2->setText(label);
}

void NarrativeVignettesTVPopup::showDevText() {
    _devText->setVisible(Singleton::user().devMenusEnabled());
    _devText->setText(replace("Season: %v0\nEpisode: %v1\nScene: %v2\nPart: %v3", season().id,
                              _controller->narrativeEpisode().id, _controller->narrativeScene().id,
                              _controller->narrativePart().id));
}

void NarrativeVignettesTVPopup::startTapHint() {
    _hint.end();
    _tapAnywhere->setAlpha(0);
    _hint.tween(*_tapAnywhere, 1).alpha(1).delay(2).endless().yoyo().repeatDelay(1);
}

void NarrativeVignettesTVPopup::startReadingTimer() {
    _secondsRead = 0;
    _reading.every(1, [this] { ++_secondsRead; });
}

void NarrativeVignettesTVPopup::endEpisode() {
    if (_controller->narrativeEpisode().rewards().empty()) {
        _controller->manager().awardEpisodeRewards(season());
        return onClaimRewardsComplete();
    }
    rt::make<NarrativeCompleteRewardsPopup>(_controller->season(), _controller->manager(),
                                            guarded([this] { onClaimRewardsComplete(); }))
        ->displayPopUp();
}

void NarrativeVignettesTVPopup::onClaimRewardsComplete() {
    if (season().isComplete()) {
        bus().send(NotificationType::QUEST_STEP, {"Narrative", "season"});
        return onExit();
    }
    if (!_leaving) fadeTVToBlackEpisodeChange();
}

// ---- the cliffhanger ----

float NarrativeVignettesTVPopup::topHUDRestingY() const {
    return _page ? (_page.get()->getTopBoundPosition() - y()) / scale() / 2 : 0;
}

float NarrativeVignettesTVPopup::bottomHUDRestingY() const {
    if (!_page) return 0;
    const float bound = (_page.get()->getBottomBoundPosition() - y()) / scale();
    const bool reachesTheTabs = _bottomHUDPlaceholder->y() + _bottomHUD->height() > bound;
    return reachesTheTabs ? bound - BOTTOM_HUD_OFFSET - _bottomHUDPlaceholder->y() : 0;
}

void NarrativeVignettesTVPopup::showCliffhangerOverlay() {
    _reading.end();
    _controller->manager().save();
    const float barWidth = _bottomHUDPlaceholder->width();
    _bottomHUD = &_bottomHUDPlaceholder->add<NarrativeBottomHUD>(*_controller, *this);
    _bottomHUD->alignPivot(0, 0.5f);
    _bottomHUD->scaleToWidth(barWidth);
    _topHUD->updateProgressBar();

    const auto slideIn = [this](rt::DisplayObject& bar, float restingY, float travel) -> rt::Tween& {
        bar.setVisible(true);
        bar.setTouchable(false);
        bar.setAlpha(0);
        bar.setY(restingY + travel);
        return _motion.tween(bar, OVERLAY_ANIMATION_DURATION).y(restingY).alpha(1);
    };
    bus().send(DISABLE_MAIN_MAP_BUTTONS);
    sound(SOUND_CLIFFHANGER);
    _motion.tween(*_ctaOverlay, OVERLAY_ANIMATION_DURATION).alpha(DARKENING);
    slideIn(*_topHUD, std::max(topHUDRestingY(), 0.f), -OVERLAY_ANIMATION_TRAVEL);
    slideIn(*_bottomHUD, bottomHUDRestingY(), OVERLAY_ANIMATION_TRAVEL).then([this] {
        _topHUD->setTouchable(true);
        _bottomHUD->setTouchable(true);
        bus().send(NARRATIVE_FTUE_STEP_2);
        bus().send(ENABLE_MAIN_MAP_BUTTONS);
    });
}

void NarrativeVignettesTVPopup::onPurchaseCTA(int cost) {
    const TrackedSeason before = season().tracked();
    const bool goesOn = forceNextTransition();

    Singleton::questManager().onSpecialFlowComplete(Singleton::user().unlockedLevelId(), cost);
    bus().send(NARRATIVE_FTUE_STEP_3);
    bus().send(END_SCROLLING_SCREEN);
    Singleton::trackingManager().narrativeProgress(before, cost);
    sound(SOUND_PAID);
    startReadingTimer();
    hideCliffhangerOverlay([this, goesOn] { goesOn ? showCurrentPart() : onExit(); });
}

bool NarrativeVignettesTVPopup::forceNextTransition() {
    const bool goesOn = _controller->nextPart();
    _controller->manager().save();
    return goesOn;
}

void NarrativeVignettesTVPopup::hideCliffhangerOverlay(rt::Action then) {
    const auto slideOut = [this](rt::DisplayObject& bar, float travel) -> rt::Tween& {
        bar.setTouchable(false);
        return _motion.tween(bar, OVERLAY_ANIMATION_DURATION)
            .by(Property::Y, travel)
            .alpha(0)
            .ease(rt::ease::BackIn);
    };
    _motion.tween(*_ctaOverlay, OVERLAY_ANIMATION_DURATION).alpha(0);
    slideOut(*_topHUD, -OVERLAY_ANIMATION_TRAVEL);
    slideOut(*_bottomHUD, OVERLAY_ANIMATION_TRAVEL).then([this, then = std::move(then)] {
        _topHUD->setVisible(false);
        std::exchange(_bottomHUD, nullptr)->dispose();
        then();
    });
}

// ---- leaving ----

void NarrativeVignettesTVPopup::leave(Leaving why) {
    if (std::exchange(_leaving, true)) return;
    setTouchable(false);
    _motion.end();
    _card.end();
    _controller->manager().save();
    if (_bottomHUD) bus().send(ENABLE_MAIN_MAP_BUTTONS);
    bus().send(UPDATE_NARRATIVE_SEASON_POPUP);
    if (why == Leaving::ForTheSeasons) {
        Singleton::narrativeManager().resumeNarrative = false;
        bus().send(CLOSE_NARRATIVE_TV_POPUP);
        bus().send(NARRATIVE_SEASON_SCREEN_COVER_EXIT);
    }
    exitAnimation();
}

void NarrativeVignettesTVPopup::exitAnimation() {
    tween(*_sprite, SLIDE_SECONDS).y(_sprite->height()).then([this] {
        const bool lastChestWaits = season().isSeasonal() && season().isFinished();
        dispose();
        if (!lastChestWaits) return;
        bus().send(NARRATIVE_SEASON_SCREEN_CHANGE_TAB);
        NamedPopups::queueOnce("NarrativeQuestMainPopup");
    });
}

}  // namespace game
