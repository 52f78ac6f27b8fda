#include "features/rating/RatingPopup.h"

#include "features/rating/RatingManager.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/clock/Tween.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/armatures/SkelrigElement.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

constexpr double POP_SECONDS = 0.3, BETWEEN_STARS = 0.05;
constexpr rt::Name ORLOS_MOODS[] = {"sad", "wait_nervous", "idle", "happy", "dance_loop"};

const PopupClasses::Entry ENTRY{RatingPopup::NAME,
                                [](const PopupContext&) { return rt::make<RatingPopup>(); }};

rt::Name trackedName() {
    const bool hasStars = Singleton::ratingManager().isStarPopup();
    return rt::Name::of(std::string(RatingPopup::POPUP_NAME) +
                        (hasStars ? RatingPopup::SUB_POPUP_STARS : RatingPopup::SUB_POPUP_1_4));
}

void pop(rt::Scope& scope, rt::DisplayObject& mark, double delay = 0) {
    mark.setScale(0.4f);
    scope.tween(mark, POP_SECONDS).scale(1).ease(rt::ease::BackOut).delay(delay);
}

}  // namespace

RatingPopup::RatingPopup()
    : UIBuilderPopup(trackedName(), "rating_popup", BackKey::Closes), _manager(Singleton::ratingManager()),
      _startTime(rt::now()), _chosenStars(RatingManager::MOST_STARS) {}

void RatingPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("layoutA", _layoutA);
    b.need("layoutB", _layoutB);
    b.need("starsButtons", _starsButtons);
    b.need("stars", _stars);
    b.need("submitBtn", _submitBtn);
    b.need("goRankBtn", _goRankBtn);
    b.need("goSurveyBtn", _goSurveyBtn);
    b.need("closeBtn", _closeBtn);
    b.need("cancelBtn", _cancelBtn);
    b.need("verdict", _verdict);
}

void RatingPopup::init() {
    UIBuilderPopup::init();
    _layoutA->setVisible(_manager.isStarPopup());
    _layoutB->setVisible(!_manager.isStarPopup());
    for (int index = 0; index < RatingManager::MOST_STARS; ++index) {
        auto& button = part<ContainerButton>(*_starsButtons, std::to_string(index));
        button.useTracking = false;
        tap(&button, [this, index] { choose(index + 1); });
    }

    answerWith(_submitBtn, SUBMIT_ID, [this] { submit(); });
    answerWith(_goSurveyBtn, ONE_TO_FOUR_STARS_ID, [this] {
        _manager.tracking().taskUpdate(_startTime, ONE_TO_FOUR_STARS_ID);
        askForFeedback();
    });
    answerWith(_goRankBtn, GO_RANK_ID, [this] {
        _manager.tracking().taskUpdate(_startTime, GO_RANK_ID);
        _manager.goToStore();
    });
    for (ContainerButton* button : {_closeBtn, _cancelBtn})
        answerWith(button, CLOSE_BUTTON_ID, [this] { closePopUp(); });
}

void RatingPopup::postInit() {
    UIBuilderPopup::postInit();
    _manager.resetSessionData();
}

void RatingPopup::answerWith(ContainerButton* button, const char* clickId, rt::Action action) {
    button->useTracking = false;
    tap(button, [this, clickId, action = std::move(action)] {
        _manager.tracking().appPopupClicked(getPopupName(), clickId, _chosenStars);
        action();
    });
}

void RatingPopup::choose(int stars) {
    _chosenStars = stars;
    _lighting.end();
    for (int index = 0; index < _stars->numChildren(); ++index) {
        rt::DisplayObject& star = _stars->childAt(index);
        star.setVisible(index < stars);
        pop(_lighting, star, index * BETWEEN_STARS);
    }
    _verdict->setText(localized("rating_stars_" + std::to_string(stars)));
    part<SkelrigElement>(*_sprite, "orlo").seekAndPlay(ORLOS_MOODS[stars - 1]);
    constexpr rt::Name CHIMES[] = {SoundIds::SOUND_STAR_MAP_01, SoundIds::SOUND_STAR_MAP_02,
                                   SoundIds::SOUND_STAR_MAP_03};
    playSound(CHIMES[(stars - 1) / 2]);
}

void RatingPopup::submit() {
    _manager.tracking().taskUpdate(_startTime, std::to_string(_chosenStars));
    if (_chosenStars < RatingManager::MOST_STARS) {
        _manager.setRating(_chosenStars);
        return askForFeedback();
    }
    _manager.goToStore();
    closePopUp();
}

void RatingPopup::askForFeedback() {
    rt::make<RatingFeedbackPopup>(_manager, guarded([this] { closePopUp(); }))->displayPopUp();
}

// ---- the checklist ----

RatingFeedbackPopup::RatingFeedbackPopup(RatingManager& manager, rt::Action exitCallback)
    : UIBuilderPopup(NAME, "rating_feedback_popup", BackKey::Closes), _manager(manager),
      _startTime(rt::now()) {
    setExitCallback(std::move(exitCallback));
}

void RatingFeedbackPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("texts", _texts);
    b.need("boxes", _boxes);
    b.need("checkIcons", _checkIcons);
    b.need("toggleButtons", _toggleButtons);
    b.need("submitBtn", _submitBtn);
    b.need("closeBtn", _closeBtn);
}

void RatingFeedbackPopup::init() {
    UIBuilderPopup::init();
    const rt::Value options = _manager.feedBackOptions();
    for (int slot = 0; slot < _checkIcons->numChildren(); ++slot) {
        const std::string name = std::to_string(slot);
        auto& text = part<rt::TextField>(*_texts, name);
        auto& toggle = part<ContainerButton>(*_toggleButtons, name);
        const bool isOffered = options[slot].isText();
        for (rt::DisplayObject* shown :
             std::initializer_list<rt::DisplayObject*>{&text, &toggle, &_boxes->childAt(slot)})
            shown->setVisible(isOffered);
        if (isOffered) text.setText(localized(options[slot].text()));
        _checkIcons->childAt(slot).setVisible(false);
        toggle.useTracking = false;
        tap(&toggle, [this, slot] {
            rt::DisplayObject& mark = _checkIcons->childAt(slot);
            mark.setVisible(!mark.visible());
            pop(scope(), mark);
        });
    }
    _submitBtn->useTracking = false;
    tap(_submitBtn, [this] { submit(); });
    tap(_closeBtn, [this] { closePopUp(); });
}

void RatingFeedbackPopup::submit() {
    std::string feedback;
    for (int slot = 0; slot < _checkIcons->numChildren(); ++slot)
        feedback.append(slot > 0 ? "_" : "").append(_checkIcons->childAt(slot).visible() ? "1" : "0");
    _manager.submitFeedback(_startTime, feedback);
    closePopUp();
}

}  // namespace game
