#include "features/tutorial/DioramaTutorialStep.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"
#include "services/texts/TextManager.h"

namespace game {
namespace {

constexpr double SECONDS = 0.5, HINT_DELAY = 0.1, LOOK_AFTER_THE_TARGET = 0.25;
constexpr float ANY_WINDOW = 8000;

void setImagesVisible(const TutorialPart& page, rt::Container& figure, bool visible) {
    for (const std::string& name : page.tutorialImages)
        if (rt::DisplayObject* image = figure.find(name)) image->setVisible(visible);
}

}  // namespace

void TutorialPart::turnOn(rt::Container& tutorialContainer, rt::TextField& field) const {
    setImagesVisible(*this, tutorialContainer, true);
    field.setText(Singleton::textManager().getText(tutorialText));
}

void TutorialPart::turnOff(rt::Container& tutorialContainer) const {
    setImagesVisible(*this, tutorialContainer, false);
}

DioramaTutorialStep::DioramaTutorialStep(Script script, rt::Action onFinishStep)
    : UIBuilderPopup(NAME, script.layout), _script(std::move(script)) {
    setExitCallback(std::move(onFinishStep));
}

void DioramaTutorialStep::execute(Show show) {
    _tweenMotion = NoTween;
    show == Show::Queued ? pushToQueue(nullptr, NoTween) : displayPopUp();
}

void DioramaTutorialStep::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("tutorialContainer", _tutorialContainer);
    b.need("tutorialText", _tutorialText);
    b.need("speechBubble", _speechBubble);
    b.need("tapToContinue", _tapToContinue);
}

void DioramaTutorialStep::postInit() {
    _canvas = &add<rt::Container>();
    auto& sheet = _canvas->add<rt::Quad>(ANY_WINDOW, ANY_WINDOW);
    sheet.alignPivot();
    sheet.setAlpha(0);
    highlight();
    // Without a page to show or an object to tap, the player could not continue.
    if (_script.parts.empty() || (!tapsAnywhere() && !_highlighted)) return closePopUp();

    if (const auto* character = _tutorialContainer->childByName<rt::Container>("character"))
        for (const auto& image : character->children()) image->setVisible(false);
    _speechBubble->setScale(0);
    _tapToContinue->setScale(0);
    _tapToContinue->setVisible(tapsAnywhere());
    if (tapsAnywhere()) {
        on(*_canvas, rt::TOUCH, [this](const rt::Touch& touch) {
            if (touch.phase == rt::TouchPhase::Began) shrinkBubble();
        });
    } else {
        on(_highlighted->object(), rt::TRIGGERED, [this] { shrinkBubble(); });
    }

    _script.parts.front().turnOn(*_tutorialContainer, *_tutorialText);
    tween(*_tutorialContainer, SECONDS).from(rt::Property::X, offStage()).ease(rt::ease::BackOut);
    after(SECONDS, [this] { expandBubble(); });
}

float DioramaTutorialStep::offStage() const {
    return _sprite->globalToLocal({}).x - _sprite->localBounds().width;
}

void DioramaTutorialStep::highlight() {
    rt::DisplayObject* object = Borrowed::find(_script.objectToHighlight);
    if (!object) return;
    rt::stopTweens(*object);
    _highlighted = &_canvas->add<Borrowed>(*object, HIGHLIGHTED, Borrowed::Return::ToItsIndex);
    _highlighted->follow();
    every(LOOK_AFTER_THE_TARGET, [this] {
        if (_highlighted->isHomeless() && !isClosing()) closePopUp();  // otherwise the lesson would never end
    });
    if (_script.animatedHandData) _hand = &_canvas->add<TutorialHand>(*_script.animatedHandData, *object);
}

void DioramaTutorialStep::expandBubble() {
    tween(*_speechBubble, SECONDS).scale(1).ease(rt::ease::BackOut);
    tween(*_speechBubble, SECONDS / 2).from(rt::Property::Alpha, 0).alpha(1).delay(HINT_DELAY);
    tween(*_tapToContinue, SECONDS).scale(1).ease(rt::ease::BackOut).delay(HINT_DELAY);
    after(SECONDS, [this] {
        _ready = !isClosing();
        if (_ready && !tapsAnywhere()) _highlighted->object().setTouchable(true);
    });
}

void DioramaTutorialStep::shrinkBubble() {
    if (!std::exchange(_ready, false)) return;
    if (_highlighted) _highlighted->object().setTouchable(false);
    if (_hand) std::exchange(_hand, nullptr)->dispose();  // the hand's target may be about to be destroyed
    tween(*_speechBubble, SECONDS).scale(0).ease(rt::ease::BackIn);
    tween(*_tapToContinue, SECONDS - HINT_DELAY).scale(0).ease(rt::ease::BackIn).delay(HINT_DELAY);
    after(SECONDS, [this] { nextPage(); });
}

void DioramaTutorialStep::nextPage() {
    if (_page + 1 == _script.parts.size()) {
        tween(*_tutorialContainer, SECONDS).x(offStage()).ease(rt::ease::BackIn);
        after(SECONDS, [this] { closePopUp(); });
        return;
    }
    _script.parts[_page].turnOff(*_tutorialContainer);
    _script.parts[++_page].turnOn(*_tutorialContainer, *_tutorialText);
    expandBubble();
}

void DioramaTutorialStep::closePopUp(rt::Action closed, TweenMotion motion) {
    _ready = false;
    if (_highlighted) _highlighted->putBack();
    if (_canvas) _canvas->setVisible(false);
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

}  // namespace game
