#include "features/story/page/NarrativeSeasonCoverElement.h"

#include "features/story/NarrativeManager.h"
#include "features/story/NarrativeScreen.h"
#include "features/story/popups/NarrativeNotices.h"
#include "features/tutorial/TutorialManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/StoryNotifications.h"
#include "services/sound/SoundIds.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr float OVERLAY_ALPHA = 0.8f;
constexpr double OVERLAY_SECONDS = 0.1, ENTER_DELAY = 0.2, ENTER_SECONDS = 0.5, EXIT_SECONDS = 0.2;

}  // namespace

void NarrativeSeasonCoverElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("imagePlaceHolder", _imagePlaceHolder);
    b.need("simpleButtonContainer", _simpleButtonContainer);
    b.need("doubleButtonContainer", _doubleButtonContainer);
    b.need("playButton", _playButton);
    b.need("exitButton", _exitButton);
    b.need("title", _title);
    b.need("body", _body);
}

void NarrativeSeasonCoverElement::init(rt::DisplayObject& overlay) {
    _overlay = &overlay;
    _overlay->setAlpha(OVERLAY_ALPHA);
    _overlay->setTouchable(true);
    _title->setText(localized(_season->titleKey()));
    _body->setText(localized(_season->descriptionKey()));
    showButtons();

    rt::Container& layers = *_imagePlaceHolder->parent();
    auto& poster = layers.addChildAt(rt::make<rt::Image>(texture(_season->imageKey())),
                                     layers.indexOf(*_imagePlaceHolder));
    poster.alignPivot();
    poster.setPosition(_imagePlaceHolder->bounds().center());
    poster.setScale(_imagePlaceHolder->width() / poster.width());
    listen();
}

bool NarrativeSeasonCoverElement::canBePlayed() const {
    return _season->isPlayable() &&
           NarrativeManager::getNarrativeSeasonState(*_season) == NarrativeManager::STATE_IN_PROGRESS;
}

void NarrativeSeasonCoverElement::showButtons() {
    _doubleButtonContainer->setVisible(false);
    _playButton->setVisible(canBePlayed());
    if (auto* label = _playButton->find<rt::TextField>("text"); label && _season->isStarted())
        label->setText(localized("continue"));
}

void NarrativeSeasonCoverElement::listen() {
    tap(_exitButton, [this] { onExit(); });
    tap(_playButton, [this] {
        if (!canBePlayed()) return onExit();  // the season has ended meanwhile
        _season->currentEpisode()->enabled ? play()
                                           : rt::make<NarrativeEpisodeLockedPopup>()->insertFirstInQueue();
    });
    on(bus(), RESUME_NARRATIVE, [this] {
        if (canBePlayed() && _season->currentEpisode()->enabled) play();
    });
    on(bus(), NARRATIVE_SEASON_SCREEN_COVER_EXIT, [this] { exitAnimation(); });
    on(bus(), NARRATIVE_SEASON_SCREEN_CHANGE_TAB, [this](const std::string& tab) {
        if (tab == (_season->isSeasonal() ? "normal" : "special")) exitComplete();
    });
    on(bus(), ANDROID_BACK_PRESSED, [this] {
        if (_page.isShown() && !FLPopUpManager::getCurrentPopUp() && !Singleton::tutorialManager().started())
            onExit();
    });
}

void NarrativeSeasonCoverElement::play() {
    if (_leaving) return;
    bus().send(NARRATIVE_FTUE_NUX_STEP_2);
    Singleton::narrativeManager().save();
    _page.play(_season);
    if (!_season->isStarted()) Singleton::trackingManager().narrativeStart(_season->tracked());
    Singleton::narrativeManager().resumeNarrative = true;
    bus().send(NARRATIVE_FTUE_STEP_1_5);
    bus().send(NARRATIVE_START, _season->mention());
    onExit();
}

void NarrativeSeasonCoverElement::enterAnimation() {
    if (_leaving) return exitComplete();  // the story has resumed at once, and needs no cover
    tween(*_overlay, OVERLAY_SECONDS).from(rt::Property::Alpha, 0).alpha(OVERLAY_ALPHA);
    tween(*_sprite, ENTER_SECONDS)
        .from(rt::Property::Y, -2 * _sprite->height())
        .y(0)
        .delay(ENTER_DELAY)
        .ease(rt::ease::CubicOut);
    playSound(SoundIds::SOUND_POPUP_OPEN);
    _blocking = true;
    bus().send(SCREEN_BLOCK);
    bus().send(END_SCROLLING_SCREEN);
}

void NarrativeSeasonCoverElement::exitAnimation() {
    if (std::exchange(_leaving, true)) return;
    setTouchable(false);
    rt::stopTweens(*_sprite);
    tween(*_overlay, EXIT_SECONDS).alpha(0);
    tween(*_sprite, EXIT_SECONDS)
        .y(_page.narrativeScreenParentHeight() + _sprite->height())
        .ease(rt::ease::CubicIn)
        .then([this] { exitComplete(); });
    unblock();
}

void NarrativeSeasonCoverElement::exitComplete() {
    const rt::Ref<NarrativeSeasonCoverElement> self(this);
    dispose();
    _overlay->setAlpha(0);
    _overlay->setTouchable(false);
    unblock();
}

void NarrativeSeasonCoverElement::unblock() {
    if (std::exchange(_blocking, false)) bus().send(SCREEN_UNBLOCK);
}

}  // namespace game
