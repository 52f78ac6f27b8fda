// The tutorial of the star form. Its parts are steps of the DioramaScreenFlow, and run when they are due.
#pragma once

#include "features/diorama/DioramaControllers.h"
#include "features/diorama/flow/DioramaScreenFlow.h"
#include "features/tutorial/DioramaTutorialStep.h"

namespace game {

class TutorialScript : public IDioramaFlowState {
public:
    void execute() override;
    bool locksInput() const override { return true; }
    bool comesFirst() const override { return !_played && isDue(); }

protected:
    TutorialScript(std::string_view name, DioramaControllers controllers)
        : IDioramaFlowState(name), _controllers(std::move(controllers)) {}
    virtual bool isDue() const = 0;
    virtual void play() = 0;

    void show(DioramaTutorialStep::Script, rt::Action then);
    void showHelp(rt::Action then);
    DioramaTutorialController& progress() const { return *_controllers.tutorial; }

    DioramaControllers _controllers;

private:
    void begin();
    void ending() override;

    bool _played = false;
    double _quietSeconds = 0;
    rt::Weak<BaseUIBuilderPopup> _popup;
};

// Orlo welcomes a new player.
class Tutorial_NP_P1_S1 : public TutorialScript {
public:
    static constexpr std::string_view id = "tutorialNpP1S1";
    explicit Tutorial_NP_P1_S1(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_NP_P1_S1, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
};

// Orlo points at the first sticker; the flow continues once it has landed.
class Tutorial_NP_P1_S3 : public TutorialScript {
public:
    static constexpr std::string_view id = "tutorialNpP1S3";
    explicit Tutorial_NP_P1_S3(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_NP_P1_S3, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
};

// Orlo admires the sticker, explains the stars and points at the next level.
class Tutorial_NP_P1_S6_to_S8 : public TutorialScript {
public:
    static constexpr std::string_view id = "tutorialNpP1S8";
    static constexpr std::string_view EXPLAINED = "tutorialNpP1S7";  // saved before Orlo shows the level
    explicit Tutorial_NP_P1_S6_to_S8(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_NP_P1_S6_to_S8, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
    bool hasExplained() const;
    void pointAtPlay();
    void requestLevel();
};

// Orlo celebrates the first finished scene.
class Tutorial_NP_P2_S9 : public TutorialScript {
public:
    static constexpr std::string_view TUTORIAL_ID = "tutorialNpP2S9";
    explicit Tutorial_NP_P2_S9(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_NP_P2_S9, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
};

// Orlo tells a player who comes from the timed form what has changed.
class Tutorial_EP_P1_S1_to_S6 : public TutorialScript {
public:
    static constexpr std::string_view TUTORIAL_ID = "tutorialEpP1S6";
    explicit Tutorial_EP_P1_S1_to_S6(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_EP_P1_S1_to_S6, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
    void showStep(std::size_t index);
};

// Orlo points at a sticker, for a player who comes from the timed form.
class Tutorial_EP_P1_S7 : public TutorialScript {
public:
    static constexpr std::string_view TUTORIAL_ID = "tutorialEpP1S7";
    explicit Tutorial_EP_P1_S7(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_EP_P1_S7, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
};

// Orlo explains the star chest each time that it replaces the stickers: after the last scene, or while a
// scene's pictures are missing.
class Tutorial_DLC : public TutorialScript {
public:
    explicit Tutorial_DLC(DioramaControllers all)
        : TutorialScript(DioramaAnimationOrder::TUTORIAL_DLC, std::move(all)) {}

private:
    bool isDue() const override;
    void play() override;
    void execute() override;
};

}  // namespace game
