#pragma once
#include "runtime/clock/TimeSource.h"
#include "ui/popups/UIBuilderPopup.h"

namespace game {

class RatingManager;

// Asks for one to five stars, or in another variant for one of two answers.
class RatingPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "RatingPopup";
    static constexpr const char* POPUP_NAME = "new_rating_popup";
    static constexpr const char *SUB_POPUP_STARS = "_stars_button_popup",
                                *SUB_POPUP_1_4 = "_two_button_popup";
    static constexpr const char *CLOSE_BUTTON_ID = "closeButton", *SUBMIT_ID = "submitButton";
    static constexpr const char *GO_RANK_ID = "goRankFiveStarButton",
                                *ONE_TO_FOUR_STARS_ID = "oneToFourStarsButton";

    RatingPopup();

private:
    void bind(rt::Binder&) override;
    void init() override;
    void postInit() override;

    void answerWith(ContainerButton*, const char* clickId, rt::Action);
    void choose(int stars);
    void submit();
    void askForFeedback();

    RatingManager& _manager;
    const rt::Milliseconds _startTime;
    int _chosenStars;

    rt::Container *_layoutA = nullptr, *_layoutB = nullptr, *_starsButtons = nullptr, *_stars = nullptr;
    ContainerButton *_submitBtn = nullptr, *_goRankBtn = nullptr, *_goSurveyBtn = nullptr;
    ContainerButton *_closeBtn = nullptr, *_cancelBtn = nullptr;
    rt::TextField* _verdict = nullptr;
    rt::Scope _lighting{*this};
};

// A checklist of what the player disliked.
class RatingFeedbackPopup : public UIBuilderPopup {
public:
    static constexpr rt::Name NAME = "rating_feedback_popup";
    RatingFeedbackPopup(RatingManager&, rt::Action exitCallback);

private:
    void bind(rt::Binder&) override;
    void init() override;
    void submit();

    RatingManager& _manager;
    const rt::Milliseconds _startTime;
    rt::Container *_texts = nullptr, *_boxes = nullptr, *_checkIcons = nullptr, *_toggleButtons = nullptr;
    ContainerButton *_submitBtn = nullptr, *_closeBtn = nullptr;
};

}  // namespace game
