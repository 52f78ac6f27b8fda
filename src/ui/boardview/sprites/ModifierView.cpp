#include "ui/boardview/sprites/ModifierView.h"

#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"

namespace game {
namespace {

// The clock on a cage. Its hand and its number show how many more moves or hits open the cage.
class CageView : public ModifierView {
public:
    void show(const PieceLook& piece) override {
        constexpr int HOURS = 12;
        if (std::exchange(_count, piece.modifierLayer) == piece.modifierLayer) return;
        removeChildren();
        addChild(centredImage("cageClock", CELL_CENTRE));
        if (_count <= 0) return;  // this cage has no countdown: a hit opens it
        addChild(centredImage("cageClock" + std::to_string(std::min(_count, HOURS)), CELL_CENTRE));
        const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86),
                                    .size = 18,
                                    .color = 0x5a2a0a};
        auto& number = add<rt::TextField>(CELL, 30.f, std::to_string(_count), format);
        number.alignPivot();
        number.setPosition(HALF_CELL, 52);
    }

private:
    int _count = -1;
};

class ChocolateView : public ModifierView {
public:
    void arrive() override {
        _badge->setPosition(CELL_CENTRE);
        _badge->setScale(1);
        rt::Timeline& settling = timeline();
        settling.append(*_badge, 0.8).scale(1.5f).ease(rt::ease::elastic(rt::ease::Out, 1.6f, 0.4f));
        settling.append(*_badge, 0.3).scale(BADGE_SCALE).position(CORNER).ease(rt::ease::Linear);
    }

private:
    static constexpr rt::Point CORNER{55, 55};
    static constexpr float BADGE_SCALE = 0.7f;

    void build() override {
        ModifierView::build();
        addChild(centredImage("chocolate_modifier", CELL_CENTRE));
        _badge = &addChild(centredImage("cloning_machine_effect", CORNER));
        _badge->setScale(BADGE_SCALE);
    }

    rt::Image* _badge = nullptr;
};

class SpinachView : public ModifierView {
    void build() override {
        ModifierView::build();
        addChild(centredImage("spinach", CELL_CENTRE));
    }
};

// The frames run from closed to open, and backwards for a door that closes.
class CryoChamberView : public ModifierView {
public:
    explicit CryoChamberView(bool open) : _open(open) {}

    void show(const PieceLook& piece) override {
        if (std::exchange(_open, piece.modifierOpen) == piece.modifierOpen) return;
        _door->reverse();
        _door->play();
    }

private:
    void build() override {
        ModifierView::build();
        _background = centredImage("cryoCham_bg", CELL_CENTRE);
        _door = &addChild(clipOf("cryoDoor_", 12));
        _door->setLoop(false);
        if (!_open) _door->reverse();
        _door->setCurrentFrame(_door->numFrames() - 1);
    }

    bool _open;
    rt::FrameClip* _door = nullptr;
};

rt::Ref<ModifierView> viewOf(const PieceLook& piece) {
    switch (piece.modifier) {
    case ModifierType::CAGE: return rt::make<CageView>();
    case ModifierType::CHOCOLATE: return rt::make<ChocolateView>();
    case ModifierType::SPINACH: return rt::make<SpinachView>();
    case ModifierType::CRYO_CHAMBER: return rt::make<CryoChamberView>(piece.modifierOpen);
    default: return nullptr;
    }
}

}  // namespace

rt::Ref<ModifierView> ModifierView::createView(const PieceLook& piece) {
    auto view = viewOf(piece);
    if (view) view->show(piece);
    return view;
}

}  // namespace game
