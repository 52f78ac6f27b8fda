#include "features/tutorial/cards/MachineElements.h"

#include "ui/boardview/BoardGeometry.h"

namespace game {

void TransMachineElementFTUE::bind(rt::Binder& b) {
    constexpr const char* FRONTS[] = {"transMachine1Light", "transMachine2Lights", "transMachine3Lights",
                                      "transMachine4Lights"};
    UIBuilderUIElement::bind(b);
    b.need("convertedPiece", _convertedPiece);
    for (int front = 0; front < 4; ++front) {
        b.need(FRONTS[front], _fronts[front]);
        for (int lamp = 0; lamp <= front; ++lamp)
            b.need("greenLight_" + std::to_string(front + 1) + '_' + std::to_string(lamp + 1),
                   _lamps[front][lamp]);
    }
}

void TransMachineElementFTUE::build() {
    UIBuilderUIElement::build();
    setPivot(CELL_CENTRE);
    for (rt::DisplayObject* front : _fronts) front->setVisible(front == _fronts[1]);
    showLamps(1);
}

void TransMachineElementFTUE::showLamps(int lit) {
    for (int lamp = 0; lamp < 2; ++lamp) _lamps[1][lamp]->setVisible(lamp < lit);
}

void TransMachineMoleculeElementFTUE::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    for (int i = 0; i < 3; ++i) b.need("moleculeContainer_" + std::to_string(i + 1), _containers[i]);
}

void TransMachineMoleculeElementFTUE::build() {
    UIBuilderUIElement::build();
    setPivot(CELL_CENTRE);
    showMolecules(2);
}

void TransMachineMoleculeElementFTUE::showMolecules(int count) {
    for (int i = 0; i < 3; ++i) _containers[i]->setVisible(i + 1 == count);
}

}  // namespace game
