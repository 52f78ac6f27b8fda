// The transformation machine and its molecule on a card. The card's scene moves them, not a board.
#pragma once
#include "ui/UIBuilderUIElement.h"

namespace game {

// Starts with two lamps, the first of them lit.
class TransMachineElementFTUE : public UIBuilderUIElement {
public:
    TransMachineElementFTUE()
        : UIBuilderUIElement("TransMachineElementFTUE", "trans_machine", Scaling::ToParent) {}

    void showLamps(int lit);

private:
    void bind(rt::Binder&) override;
    void build() override;

    rt::Image* _convertedPiece = nullptr;
    std::array<rt::DisplayObject*, 4> _fronts{};
    std::array<std::array<rt::DisplayObject*, 4>, 4> _lamps{};  // [front][lamp]
};

// Starts with two molecules.
class TransMachineMoleculeElementFTUE : public UIBuilderUIElement {
public:
    TransMachineMoleculeElementFTUE() : UIBuilderUIElement({}, "trans_machine_molecule", Scaling::ToParent) {}

    void showMolecules(int count);

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::array<rt::DisplayObject*, 3> _containers{};
};

}  // namespace game
