#include "ui/boardview/sprites/TransMachineSprite.h"

#include "board/pieces/classes/TransMachineObject.h"
#include "board/session/Board.h"

namespace game {
namespace {

constexpr const char* BODIES[]{"transMachine1Light", "transMachine2Lights", "transMachine3Lights",
                               "transMachine4Lights"};
constexpr const char* LAMPS[]{"greenLight_1_1", "greenLight_2_1", "greenLight_2_2", "greenLight_3_1",
                              "greenLight_3_2", "greenLight_3_3", "greenLight_4_1", "greenLight_4_2",
                              "greenLight_4_3", "greenLight_4_4"};
constexpr const char* MOLECULES[]{"moleculeContainer_1", "moleculeContainer_2", "moleculeContainer_3"};

constexpr double FIRST_BLINK = 0.2, NEXT_BLINK = 0.09;
constexpr int BLINKS = 6;

}  // namespace

void TransMachineElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("convertedPiece", _convertedPiece);
    for (std::size_t i = 0; i < _bodies.size(); ++i) b.need(BODIES[i], _bodies[i]);
    for (std::size_t i = 0; i < _lamps.size(); ++i) b.need(LAMPS[i], _lamps[i]);
}

void TransMachineElement::update(const PieceLook& machine, const Board& board) {
    const int interval = std::clamp(TransMachineObject::fireInterval(board), 1, int(_bodies.size()));
    _blinking.end();
    auto lamp = _lamps.begin();
    for (int lamps = 1; lamps <= std::ssize(_bodies); ++lamps) {
        _bodies[lamps - 1]->setVisible(lamps == interval);
        for (int number = 1; number <= lamps; ++number) (*lamp++)->setVisible(number <= machine.variant);
    }
    showResult(machine);
}

void TransMachineElement::showResult(const PieceLook& machine) {
    const GameObjectDef* result = machine.convertedPiece;
    _convertedPiece->setVisible(result);
    if (!result) return;
    const rt::Rect window = _convertedPiece->bounds();
    const int layer =
        result->type == GameObjectType::MUFFIN ? TransMachineObject::muffinLayer(machine.data) : 0;
    _convertedPiece->setTexture(texture(result->textureName(layer)));
    _convertedPiece->alignPivot();
    _convertedPiece->setSize(window.width, window.height);
    _convertedPiece->setPosition(window.center());
}

void TransMachineElement::showLamps(bool lit) {
    for (rt::DisplayObject* lamp : _lamps) lamp->setVisible(lit);
}

void TransMachineElement::blinkLightsEffect() {
    _blinking.end();
    showLamps(true);
    for (int step = 0; step < BLINKS; ++step)
        _blinking.after(FIRST_BLINK + step * NEXT_BLINK, [this, step] { showLamps(step % 2 != 0); });
}

void TransMachineMoleculeElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    for (std::size_t i = 0; i < _containers.size(); ++i) b.need(MOLECULES[i], _containers[i]);
}

void TransMachineMoleculeElement::build() {
    UIBuilderUIElement::build();
    setName(NAME);
    for (rt::DisplayObject* container : _containers) container->setVisible(false);
}

void TransMachineMoleculeElement::updateSprite(int amount) {
    if (amount < 1 || amount > std::ssize(_containers)) return;
    for (int i = 0; i < std::ssize(_containers); ++i) _containers[i]->setVisible(i + 1 == amount);
}

void TransMachineSprite::setSprite(rt::Container& into) const {
    into.add<TransMachineElement>().update(model(), board());
}

TransMachineElement& TransMachineSprite::transMachineElement() const {
    return static_cast<TransMachineElement&>(pictures().childAt(0));
}

// This has no effect that the player could see. Only GameSprite::update redraws a machine, and directly after
// that it calls changedFrom, which opens the window again if there is a result to show.
void TransMachineSprite::startIdling(rt::Container&) {
    if (std::exchange(_drawnBefore, true) && !TransMachineObject::showRandomPiece(model().data))
        transMachineElement().closeWindow();
}

double TransMachineSprite::act(happened::Acted::Kind kind) {
    if (kind != happened::Acted::Blinks) return MatchSprite::act(kind);
    transMachineElement().blinkLightsEffect();
    flinch();
    return TransMachineObject::BLINK_SECONDS;
}

// Lights a lamp for each move since the last throw, and shows the latest molecule's result in the window.
void TransMachineSprite::changedFrom(const PieceLook&) {
    transMachineElement().update(model(), board());
}

}  // namespace game
