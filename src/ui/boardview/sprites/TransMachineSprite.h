#pragma once
#include "ui/UIBuilderUIElement.h"
#include "ui/boardview/sprites/MatchSprite.h"

namespace game {

// The machine that throws molecules, which turn pieces into others. It has a lamp for each move between two
// throws, and a window that shows what the latest molecule will make.
class TransMachineElement : public UIBuilderUIElement {
public:
    TransMachineElement() : UIBuilderUIElement("TransMachineElement", "trans_machine", Scaling::ToParent) {}

    void update(const PieceLook& machine, const Board&);
    void closeWindow() { _convertedPiece->setVisible(false); }
    void blinkLightsEffect();  // takes TransMachineObject::BLINK_SECONDS, and then leaves the lamps on

private:
    void bind(rt::Binder&) override;
    void showLamps(bool lit);
    void showResult(const PieceLook& machine);

    rt::Image* _convertedPiece = nullptr;
    std::array<rt::DisplayObject*, 4> _bodies{};  // with 1, 2, 3 and 4 lamps; only one is visible
    std::array<rt::DisplayObject*, 10> _lamps{};  // of all four bodies, in the same order
    rt::Scope _blinking{*this};
};

// The molecule round a piece: a bubble that shows how far it is charged.
class TransMachineMoleculeElement : public UIBuilderUIElement {
public:
    static constexpr rt::Name NAME = "TransMachineMoleculeElement";
    TransMachineMoleculeElement() : UIBuilderUIElement(NAME, "trans_machine_molecule", Scaling::ToParent) {}

    void updateSprite(int amount);  // 1 to 3; other values change nothing

private:
    void bind(rt::Binder&) override;
    void build() override;

    std::array<rt::DisplayObject*, 3> _containers{};
};

class TransMachineSprite : public MatchSprite {
public:
    using MatchSprite::MatchSprite;

    double act(happened::Acted::Kind) override;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
    void changedFrom(const PieceLook&) override;
    TransMachineElement& transMachineElement() const;

    bool _drawnBefore = false;
};

}  // namespace game
