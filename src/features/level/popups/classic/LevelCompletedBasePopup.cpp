#include "features/level/popups/classic/LevelCompletedBasePopup.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/popups/classic/FirstTryHeaderElement.h"
#include "features/level/popups/classic/HighScoreList.h"
#include "features/level/popups/events/EventParts.h"
#include "features/level/popups/shared/BonusVideo.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/promotions/CriteriaManager.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "runtime/display/SlicedImages.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/texts/TextManager.h"
#include "ui/effects/particles/ParticleBezierEffect.h"
#include "ui/popups/PopupClasses.h"

namespace game {

namespace {

constexpr std::string_view PLACEMENT = "Postgame", VIDEO_PREFIX = "pgba_";
constexpr double SECONDS_BEFORE_THE_HINT = 5, SECONDS_BETWEEN_STARS = 0.4, STAR_FLIGHT = 0.7;
constexpr float CURVE_Y = 400;

const PopupClasses::Entry ENTRY{LevelCompletedBasePopup::NAME, [](const PopupContext& context) {
                                    return rt::make<LevelCompletedBasePopup>(
                                        LevelCompletedBasePopup::resultOf(context));
                                }};

}  // namespace

LevelCompletedBasePopup::LevelCompletedBasePopup(LevelResult result, std::string_view layoutName,
                                                 rt::Name popupName)
    : ClassicLevelPopup(popupName, layoutName, std::move(result.level)), _score(result.score),
      _starsWon(result.stars) {
    if (!layoutName.empty()) return;
    _layoutName = checkModifiedLayout("complete", _levelDef.numericId)
                      .value_or(_isHard ? "winscreen_hard_popup" : "game_winscreen_order_fulfillment");
}

LevelResult LevelCompletedBasePopup::resultOf(const PopupContext& context) {
    return {levelOf(context), context.score, context.stars};
}

void LevelCompletedBasePopup::bind(rt::Binder& b) {
    ClassicLevelPopup::bind(b);
    b.maybe("button_next", _button_next);
    b.maybe("button_close", _button_close);
    b.maybe("button_ads", _button_ads);
    b.maybe("button_next_ads", _button_next_ads);
    b.maybe("buttonNoscorePosition", _buttonNoscorePosition);
    b.maybe("button_facebook_share", _button_facebook_share);
    b.maybe("text_header", _text_header);
    b.maybe("text_current_score", _text_current_score);
    b.maybe("text_best_score", _text_best_score);
    b.maybe("timerText", _timerText);
    b.maybe("bottomPart", _bottomPart);
    b.maybe("placeholder", _placeholder);
    b.maybe("leader_board_frame", _leader_board_frame);
    b.maybe("firstTryHeaderContainer", _firstTryHeaderContainer);
    for (int number = 0; rt::Image * &star : _stars)
        b.maybe("level_star_filled" + std::to_string(number++), star);
}

void LevelCompletedBasePopup::init() {
    ClassicLevelPopup::init();
    addParticleField();
    tap(_button_next, [this] { onNextButton(); });
    tap(_button_next_ads, [this] { onNextButton(); });
    tap(_button_close, [this] { onExit(); });
    tap(_button_ads, [this] { onVideo(); });
    const bool video = BootstrapConfig::getFeaturesConfig()->post_game_video_ad_reward && _button_ads &&
                       _button_next_ads && Singleton::adVideoManager().setUpAdOpportunity(BonusVideo::ZONE);
    offerVideo(video);
    if (video) playLayoutTweens("onOffer");
    ClassicLevelPopup::trackOpen(std::string(video ? VIDEO_PREFIX : "") + getPopupName().text());
    if (_levelDef.numericId == 1 && _button_next)
        tween(*_button_next, 1).scale(1.2f).delay(SECONDS_BEFORE_THE_HINT).endless().yoyo();

    if (_text_header) _text_header->setText(titleOf(EventParts::numberPlayed(_levelDef.numericId)));
    showScores();
    for (int number = 1; rt::Image * star : _stars)
        if (star) star->setVisible(number++ <= _starsWon);
    showModePicture(Moment::Win);
    if (_button_facebook_share) _button_facebook_share->setVisible(false);
    checkEvents();
    setBackground();
    testInstance = this;
    if (Singleton::criteriaManager().isValidCriteria("features", "firstTryWin").toBool()) showFirstTry();
    prepareInterstitial(PLACEMENT);
}

void LevelCompletedBasePopup::showScores() {
    TextManager& texts = Singleton::textManager();
    if (_text_current_score)
        _text_current_score->setText(texts.getText(
            "win_score_body", rt::numberToText(_score * BonusMultSpinner::getResetMultiplier())));
    if (_text_best_score)
        _text_best_score->setText(
            texts.getText("win_high_score_body", Singleton::user().getLevelScore(_levelDef.numericId)));
    if (!BootstrapConfig::getFeaturesConfig()->scoreRemoval) return;
    for (rt::TextField* score : {_text_current_score, _text_best_score})
        if (score) score->setVisible(false);
    for (ContainerButton* button : {_button_next, _button_ads, _button_next_ads})
        if (button && _buttonNoscorePosition) button->setY(_buttonNoscorePosition->y());
}

void LevelCompletedBasePopup::checkEvents() {
    const EventManager& events = Singleton::eventManager();
    const std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;
    const EventDef* event =
        flow.empty() ? events.getValidActiveEventForLevel(_levelDef, RoundRecord::current().frontier())
                     : events.getEvent(flow);
    startEventTimer(event, _timerText);
    if (!flow.empty() && event && event->enabled && !events.isEventComplete(*event)) showNodeOf(*event);
}

std::size_t LevelCompletedBasePopup::stretchOf(const EventDef& event, std::size_t stretches) {
    const double node = event.progress().currentProgress, last = double(event.getGoals().size()) - 1;
    return node >= last ? stretches - 1 : std::size_t(node * double(stretches - 1) / last);
}

// Shows the picture and the text for the part of the event's map where the player is. For the pictures the
// map is divided into three parts, for the texts into as many parts as there are texts.
void LevelCompletedBasePopup::showNodeOf(const EventDef& event) {
    const EventPopupDef popup = event.getPopup("complete").value_or(EventPopupDef{});
    if (_image && popup.images.size() > 2)
        _image->setTexture(texture(popup.images[stretchOf(event)]), rt::Image::Fit::KeepSize);
    if (_text_current_score && popup.texts.size() > 2)
        _text_current_score->setText(localized(popup.texts[stretchOf(event, popup.texts.size())]));
}

void LevelCompletedBasePopup::showFirstTry() {
    if (!_levelDef.source.empty() || !Singleton::sessionFlags().minimapCurrentFlow.empty()) return;
    User& user = Singleton::user();
    const int firstWin = user.getLevelValue("statsFirstWinAttempt", _levelDef.numericId);
    if (firstWin == 1 || firstWin == 2) user.addFirstSecondTryWin(firstWin == 1 ? "firstWins" : "secondWins");
    if (!_firstTryHeaderContainer || firstWin >= 3) return;
    for (rt::Image* star : _stars)
        if (star) star->setVisible(false);
    _stars = _firstTryHeaderContainer
                 ->add<FirstTryHeaderElement>(
                     _levelDef, FirstTryHeaderElement::Options{firstWin, !_hardBackgrounds.quadSprite,
                                                               _starsWon, _particleField})
                 .stars();
}

// ---- extras of some subclasses ----

bool LevelCompletedBasePopup::addHighScores() {
    if (!_bottomPart || !_placeholder) return false;
    const rt::Rect place = _placeholder->bounds();
    rt::DisplayObject &cork = _bottomPart->add<rt::Tiled>(texture("corkboard_textile")),
                      &list = _bottomPart->add<HighScoreList>(_levelDef, _score);
    for (rt::DisplayObject* part : {&cork, &list}) {
        part->setPosition(place.origin());
        part->setSize(place.width, place.height);
    }
    if (_leader_board_frame) {
        _bottomPart->addChild(*_leader_board_frame);
        _leader_board_frame->setTouchable(false);
    }
    return true;
}

void LevelCompletedBasePopup::showStars() {
    const int stored = _levelDef.scoreThreshold(Singleton::user().getLevelScore(_levelDef.numericId));
    const bool reveals = _starsWon >= stored && _firstTryHeaderContainer->numChildren() == 0;
    for (std::size_t i = 0; i < _stars.size(); ++i) {
        _stars[i]->setVisible(!reveals && int(i) < _starsWon);
        if (reveals && int(i) < _levelDef.scoreThreshold(_score))
            after(SECONDS_BETWEEN_STARS * double(i), [this, i] { sendStar(i); });
    }
}

void LevelCompletedBasePopup::sendStar(std::size_t index) {
    playSound(Sounds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
    const float width = _sprite->localBounds().width;
    const rt::Point star = _stars[index]->boundsIn(*_particleField).center();
    const std::vector<rt::Point> paths[] = {{{0, 0}, {width * 0.25f, CURVE_Y}, star},
                                            {{width * 0.5f, 0}, star},
                                            {{width, 0}, {width * 0.75f, CURVE_Y}, star}};
    ParticleBezierEffectPool::instance().createMulti(
        *_particleField, {"postGameStarTrail1", "postGameStarTrail2", "postGameStarTrail3"},
        {.period = STAR_FLIGHT, .coords = paths[index], .segment = 0});
    after(STAR_FLIGHT, [this, index] { landStar(index); });
}

void LevelCompletedBasePopup::landStar(std::size_t index) {
    constexpr rt::Name SOUNDS[] = {Sounds::SOUND_STAR_LEVELCOMPLETE_01, Sounds::SOUND_STAR_LEVELCOMPLETE_02,
                                   Sounds::SOUND_STAR_LEVELCOMPLETE_03};
    Singleton::particleEffects().executePresetEffects(
        *_particleField, _stars[index]->boundsIn(*_particleField).center(),
        {"postGameStarGlow", "postGameStarBeam1", "postGameStarBeam2", "postGameStarBeam3",
         "postGameStarBeam4", "postGameStarRing1", "postGameStarRing2", "postGameStarParticles"});
    _stars[index]->setVisible(true);
    playSound(SOUNDS[index]);
}

// ---- a bonus for a video ----

void LevelCompletedBasePopup::offerVideo(bool offered) {
    for (ContainerButton* button : {_button_ads, _button_next_ads}) {
        if (!button) continue;
        button->setVisible(offered);
        button->setTouchable(true);
    }
    if (_button_next) _button_next->setVisible(!offered);
}

void LevelCompletedBasePopup::onVideo() {
    const auto reward = BonusVideo::drawReward();
    if (!reward) return offerVideo(false);
    if (Singleton::networkAvailable()) {
        _button_ads->setTouchable(false);
        _button_next_ads->setTouchable(false);
        onButtonClick("pgba_button_ads", VIDEO_PREFIX);
        once(bus(), NotificationType::REWARD_VIDEO_FAIL, [this] { offerVideo(true); });
    }
    BonusVideo::play(*reward, guarded([this] { offerVideo(false); }), guarded([this] { onNextButton(); }));
}

// ---- leaving ----

bool LevelCompletedBasePopup::checkForInterstitial() {
    return showInterstitial(PLACEMENT, [this] { onInterstitialClose(); });
}

void LevelCompletedBasePopup::onExit() {
    if (isBusy()) return;
    const EventDef* flow = Singleton::eventManager().flowEvent();
    if (!flow || flow->kind().road != EventKind::Run) bus().send(NotificationType::BACK_TO_MAP);
    closePopUp();
}

void LevelCompletedBasePopup::closePopUp(rt::Action closed, TweenMotion motion) {
    if (isBusy() || checkForInterstitial() || !beginLeaving()) return;
    if (!_ignoreExit) leadOn();
    ClassicLevelPopup::closePopUp(std::move(closed), std::move(motion));
}

void LevelCompletedBasePopup::leadOn() const {
    EventManager& events = Singleton::eventManager();
    const EventDef* flow = events.flowEvent();
    if (flow && flow->kind().isForTeams() && !events.isRoundValid(*flow))
        return events.mapFlowOf(*flow).exitFlow();
    if (flow && flow->kind().hasATrail()) return events.mapFlowOf(*flow).progressFlow();
    if (!flow || flow->kind().road != EventKind::Run)
        bus().send(NotificationType::NEXT_LEVEL, {_levelDef.source});
}

}  // namespace game
