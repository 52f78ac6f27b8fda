#include "features/story/player/NarrativeVignettesElement.h"

#include "features/story/player/NarrativeVignettes.h"

namespace game {
namespace {

using rt::ease::Linear;

constexpr float CHARACTER_SCALE = 1.1f, SPEAKER_SCALE = 1.13f * CHARACTER_SCALE, SHRUNK_BUBBLE = 0.1f;
constexpr double SLIDE_SECONDS = 0.5, POP_SECONDS = 0.15;

}  // namespace

void NarrativeVignettesElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    auto& [left, right] = _sides;
    b.need("leftCharacter", left.place);
    b.need("bubbleLeft", left.bubble);
    b.need("leftText", left.text);
    b.need("rightCharacter", right.place);
    b.need("bubbleRight", right.bubble);
    b.need("rightText", right.text);
}

void NarrativeVignettesElement::build() {
    UIBuilderUIElement::build();
    _bubbleScale = _sides.front().bubble->scale();
    for (Side& side : _sides) {
        side.bubble->setAlpha(0);
        side.bubble->setScale(SHRUNK_BUBBLE);
        cast(side);
    }
    showBackground();
}

NarrativePart::Text NarrativeVignettesElement::inForce(NarrativeScene::Property property) const {
    return _controller.narrativeSeason().searchAndReturnFirstMatchByProperty(property);
}

void NarrativeVignettesElement::nextTransition(VignetteCharacter::Voice voice) {
    for (Side& side : _sides) {
        cast(side);
        if (side.character) dressAndMove(side);
    }
    showBackground();

    auto& [left, right] = _sides;
    const NarrativePart& part = _controller.narrativePart();
    if (const std::string key = part.property(left.dialogue).value_or(""); !key.empty())
        return speak(left, right, key, voice);
    if (const std::string key = part.property(right.dialogue).value_or(""); !key.empty())
        speak(right, left, key, voice);
}

// If this part brings a new character, places it beside the stage, from where dressAndMove() slides it in.
void NarrativeVignettesElement::cast(Side& side) {
    if (side.replaced) std::exchange(side.replaced, nullptr)->dispose();
    const std::string layout = inForce(side.layout).value_or("");
    if (layout.empty() || (side.character && side.character->layoutName() == layout)) return;

    side.replaced = side.character;
    VignetteCharacter& character = side.place->add<VignetteCharacter>(layout);
    side.character = &character;
    character.setTouchable(false);
    character.readjustPosition();
    if (side.direction > 0) character.reverseFacing();
    character.setPivot({-side.direction * character.width() / 2, 0});
    character.setScale(CHARACTER_SCALE);
    character.setPosition(character.pivotX() + character.width() * side.direction, 0);
}

void NarrativeVignettesElement::dressAndMove(Side& side) {
    const NarrativePart::Text head = inForce(side.head), body = inForce(side.body);
    const bool isEmpty = head == "" && body == "";
    if (head && !isEmpty) side.character->changeHead(*head);
    if (body && !isEmpty) side.character->changeBody(*body);

    if (side.replaced && std::exchange(side.shown, false)) slideOut(side, *side.replaced);
    if (side.shown == !isEmpty) return;
    side.shown = !isEmpty;
    side.shown ? slideIn(side, *side.character) : slideOut(side, *side.character);
}

void NarrativeVignettesElement::showBackground() {
    const std::string name = inForce(NarrativeScene::BACKGROUND).value_or("");
    if (name == _background.name()) return;
    _background.setName(name);
    _background.setAlpha(name.empty() ? 0 : 1);
    if (!name.empty()) _background.setTexture(texture(name), rt::Image::Fit::KeepSize);
}

void NarrativeVignettesElement::speak(Side& speaker, Side& listener, std::string_view key,
                                      VignetteCharacter::Voice voice) {
    speaker.text->setText(localized(key));
    rt::stopTweens(*speaker.bubble);  // or an earlier shrinkAway() would hide the bubble at its end
    speaker.bubble->setAlpha(1);
    tween(*speaker.bubble, POP_SECONDS).scale(_bubbleScale).ease(Linear);
    shrinkAway(listener);
    if (listener.character) tween(*listener.character, POP_SECONDS).scale(CHARACTER_SCALE).ease(Linear);
    if (!speaker.character) return;
    tween(*speaker.character, POP_SECONDS).scale(SPEAKER_SCALE).ease(Linear);
    speaker.character->speak(voice);
}

void NarrativeVignettesElement::hideCharacters() {
    for (Side& side : _sides) {
        if (std::exchange(side.shown, false)) slideOut(side, *side.character);
        shrinkAway(side);
    }
}

void NarrativeVignettesElement::slideIn(const Side& side, VignetteCharacter& character) {
    character.setX(character.pivotX() + character.width() * side.direction);
    tween(character, SLIDE_SECONDS).x(character.pivotX());
}

void NarrativeVignettesElement::slideOut(const Side& side, VignetteCharacter& character) {
    tween(character, SLIDE_SECONDS).x(character.pivotX() + character.width() * side.direction);
}

void NarrativeVignettesElement::shrinkAway(const Side& side) {
    tween(*side.bubble, POP_SECONDS).scale(SHRUNK_BUBBLE).ease(Linear).then([bubble = rt::Weak(side.bubble)] {
        bubble.get()->setAlpha(0);
    });
}

}  // namespace game
