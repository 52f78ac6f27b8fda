#include "features/diorama/tutorial/TutorialScripts.h"

#include "features/diorama/tutorial/InfoPopupWithOkButton.h"
#include "features/hub/MainMapLevelButton.h"
#include "features/rewards/UnseenPrizes.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"

namespace game {
namespace {

using Script = DioramaTutorialStep::Script;

constexpr double LONGEST_QUIET = 2;  // seconds without a popup; longer than a sticker needs to land

std::string line(int number) {
    return "snapshot_tutorial_new_" + std::to_string(number);
}

TutorialPart pose(const std::string& body, int head, int arm, int text) {
    return {{"orlo_body_" + body, "orlo_head_" + body + "_0" + std::to_string(head),
             "orlo_arm_" + body + "_0" + std::to_string(arm)},
            line(text)};
}

TutorialPart dizzy(int figure, int text) {
    return pose("dizzy", figure, figure, text);
}

TutorialPart standing(int head, int arm, int text) {
    return pose("stand", head, arm, text);
}

Script tooltip(int figure, std::string text, std::string about = {}) {
    return {.parts = {{{"orlo_tooltip_0" + std::to_string(figure)}, std::move(text)}},
            .layout = TutorialConstants::TOOLTIP_LAYOUT,
            .objectToHighlight = std::move(about)};
}

Script askForTap(int figure, int text, const std::string& button, float handOffsetY) {
    Script script = tooltip(figure, line(text), button);
    script.touchableObject = button;
    script.animatedHandData = {.scale = 0.8f, .offsetX = 100, .offsetY = handOffsetY};
    return script;
}

MainMapLevelButton* findLevelButton() {
    for (rt::DisplayObject* part = Borrowed::find("_fullButton"); part; part = part->parent())
        if (auto* button = dynamic_cast<MainMapLevelButton*>(part)) return button;
    return nullptr;
}

}  // namespace

void TutorialScript::execute() {
    if (!comesFirst()) return continueWithFlow();
    _played = true;
    afterPopups([this] { begin(); });  // a popup may be open, such as the notice that there is no network
}

void TutorialScript::begin() {
    // If the tutorial's popups close without continuing the flow, the flow continues by itself after
    // LONGEST_QUIET.
    _waiting.everyFrame([this](double seconds) {
        _quietSeconds = anyPopup() ? 0 : _quietSeconds + seconds;
        if (_quietSeconds > LONGEST_QUIET) continueWithFlow();
    });
    play();
}

void TutorialScript::show(Script script, rt::Action then) {
    const auto step = rt::make<DioramaTutorialStep>(std::move(script), guarded(std::move(then)));
    _popup = step;
    step->execute();
}

void TutorialScript::showHelp(rt::Action then) {
    const auto help =
        rt::make<InfoPopupWithOkButton>(InfoPopupWithOkButton::DIORAMA_HELP, guarded(std::move(then)));
    _popup = help;
    help->insertFirstInQueue();
}

void TutorialScript::ending() {
    _popup.with([](BaseUIBuilderPopup& popup) { popup.closePopUp(); });
}

// ---- new players ----

bool Tutorial_NP_P1_S1::isDue() const {
    return progress().getTutorialStep().empty();
}

void Tutorial_NP_P1_S1::play() {
    show({.parts = {dizzy(1, 1), dizzy(2, 2), dizzy(3, 3)}}, [this] {
        progress().saveTutorialStep(id);
        continueWithFlow();
    });
}

bool Tutorial_NP_P1_S3::isDue() const {
    return progress().getTutorialStep() == Tutorial_NP_P1_S1::id && !_controllers.dlc->isDioramaDLCEnabled &&
           _controllers.diorama->canUnlockStickerCurrentDiorama();
}

void Tutorial_NP_P1_S3::play() {
    show(askForTap(1, 4, "_claimButton", 80), [this] {
        progress().saveTutorialStep(id);
        UnseenPrizes::forgetTheWin();  // these stars are spent, so they are not announced later
    });
}

bool Tutorial_NP_P1_S6_to_S8::isDue() const {
    return progress().getTutorialStep() == Tutorial_NP_P1_S3::id || hasExplained();
}

bool Tutorial_NP_P1_S6_to_S8::hasExplained() const {
    return progress().getTutorialStep() == EXPLAINED;
}

void Tutorial_NP_P1_S6_to_S8::play() {
    if (hasExplained()) return pointAtPlay();
    show({.parts = {standing(1, 1, 5), standing(3, 3, 6), standing(2, 4, 7)}}, [this] {
        progress().saveTutorialStep(EXPLAINED);
        showHelp([this] { pointAtPlay(); });
    });
}

void Tutorial_NP_P1_S6_to_S8::pointAtPlay() {
    MainMapLevelButton* button = findLevelButton();
    if (!button) {
        progress().saveTutorialStep(id);
        return continueWithFlow();
    }
    button->setPlayAction(guarded([this] { requestLevel(); }));
    show(askForTap(3, 8, "_fullButton", 100), [] {});
}

void Tutorial_NP_P1_S6_to_S8::requestLevel() {
    const auto played = guarded([this] { progress().saveTutorialStep(id); });
    bus().send(NotificationType::REQUEST_START_GAME, {.playCallback = played, .canBeClosed = false});
}

bool Tutorial_NP_P2_S9::isDue() const {
    return _controllers.diorama->canCompleteCurrentDiorama() &&
           !_controllers.diorama->currentDiorama().hasUnplacedSticker();
}

void Tutorial_NP_P2_S9::play() {
    show({.parts = {standing(4, 2, 9), standing(2, 4, 10), standing(3, 3, 11)}}, [this] {
        progress().saveTutorialStep(TUTORIAL_ID);
        progress().saveUserAsMigrated();
        continueWithFlow();
    });
}

// ---- players who come from the timed form ----

bool Tutorial_EP_P1_S1_to_S6::isDue() const {
    return !_controllers.dlc->isDioramaDLCEnabled && progress().getTutorialStep().empty();
}

void Tutorial_EP_P1_S1_to_S6::play() {
    showStep(0);
}

void Tutorial_EP_P1_S1_to_S6::showStep(std::size_t index) {
    const Script steps[] = {{.parts = {dizzy(1, 12), dizzy(2, 13), dizzy(3, 14)}},
                            tooltip(1, line(15), "_collectingButton"),
                            {.parts = {standing(1, 1, 16)}},
                            tooltip(2, line(17), "bottomHudAlbum"),
                            {.parts = {standing(2, 4, 18)}}};
    if (index < std::size(steps)) return show(steps[index], [this, index] { showStep(index + 1); });
    showHelp([this] {
        progress().saveTutorialStep(TUTORIAL_ID);
        continueWithFlow();
    });
}

bool Tutorial_EP_P1_S7::isDue() const {
    return !_controllers.dlc->isDioramaDLCEnabled &&
           progress().getTutorialStep() == Tutorial_EP_P1_S1_to_S6::TUTORIAL_ID &&
           _controllers.diorama->canUnlockStickerCurrentDiorama();
}

void Tutorial_EP_P1_S7::play() {
    show(askForTap(4, 4, "_claimButton", 80), [this] {
        progress().saveTutorialStep(TUTORIAL_ID);
        progress().saveUserAsMigrated();
        continueWithFlow();
    });
}

// ---- all players ----

bool Tutorial_DLC::isDue() const {
    return _controllers.starsFillTheChest() && !progress().getDLCTutorialSeen();
}

void Tutorial_DLC::execute() {
    if (!_controllers.starsFillTheChest()) progress().setDLCTutorialSeen(false);
    TutorialScript::execute();
}

void Tutorial_DLC::play() {
    bus().send(NotificationType::END_SCROLLING_SCREEN);
    const Script why = _controllers.isTownDone()
                           ? tooltip(4, "snapshot_chest_tooltip", "ChestProgressionButton")
                           : tooltip(4, "snapshot_dlc_tooltip");
    show(why, [this] {
        progress().setDLCTutorialSeen(true);
        continueWithFlow();
    });
}

}  // namespace game
