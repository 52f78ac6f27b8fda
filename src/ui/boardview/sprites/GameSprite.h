#pragma once
#include "board/model/PieceLook.h"
#include "board/stage/Happening.h"
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"

namespace game {

class Board;
class ModifierView;
class TransMachineMoleculeElement;
class ViewComponent;

// Shows one piece as the player should see it now, which is up to a pass behind the rules. Inside the sprite,
// (0, 0) is the top left corner of the cell; the pivot is the cell's middle. The animations of a pass move
// the whole sprite; its own small motions, such as a wobble, move only the spriteContainer in it.
class GameSprite : public rt::Container {
public:
    // Name of moving decorations that tell the player nothing. Tests of what is drawn ignore them.
    static constexpr std::string_view ORNAMENT = "ornament";

    GameSprite(const PieceLook&, const Board&);

    const PieceLook& model() const { return _model; }
    const Board& board() const { return _board; }
    void update(const PieceLook&);    // adopts the look and the cell, but does not move the sprite
    void changeTo(const PieceLook&);  // adopts the look only; the sprite keeps its cell
    void setCell(Cell cell) { _model.cell = cell; }
    void refreshSprite();
    void resetPosition();
    void standAtItsMiddle();  // so that a large piece bursts round its middle, not round its top left cell
    rt::Ref<rt::Container> cloneSprite() const;  // a still copy, whose pivot is the cell's middle

    bool inEditor() const;
    int boardLayer() const { return _model.definition->boardLayer; }
    rt::Ref<rt::DisplayObject> front() const { return _front; }  // the part that it shows in a higher layer
    virtual int frontLayer() const { return GameObjectType::MASK_LAYER_ID; }
    rt::Container& spriteContainer() const { return *_spriteContainer; }
    rt::Container& pictures() const { return *_pictures; }  // the piece alone; the pivot is in its middle
    rt::Container& ornaments();                             // over the piece, under its modifier

    // ---- its components; see ViewComponent.h ----
    template <class Component> Component* component(ComponentType type) const {
        return static_cast<Component*>(findComponent(type));
    }
    virtual bool setProperty(rt::Name /*key*/, PieceData) { return true; }  // false: the value is unusable
    virtual std::string editorText() const { return {}; }
    virtual rt::Point editorTextOffset() const { return {}; }

    // ---- what happens to the piece ----
    virtual void enterPlay();
    virtual void takeHit(const happened::Hit&);  // redraws the piece, unless the hit removes it
    virtual void showDebris();                   // for the latest hit
    virtual double act(happened::Acted::Kind);   // returns the seconds that the board must wait

    virtual void showWork() {}                       // after a happened::Changed: shows the piece at work
    void shake(float rotationOffset, int sign = 0);  // sign 0: a random side
    void land();
    void failmove(rt::Point target);
    void wiggle(rt::Point offset);
    void passBy(float scale, double seconds);  // in a swap, one piece grows and the other shrinks
    void recoil(rt::Point offset, double delay);
    void flinch();
    void tremble();
    void setPressed(bool);
    void standStill();

    // Each journey ends the previous one. After showThroughCells(), the sprite is visible only in playable
    // cells other than `hiddenIn`, until it arrives.
    rt::Tween& travel(double seconds);
    void showThroughCells(std::optional<Cell> hiddenIn);
    std::optional<Cell> hiddenIn() const { return _hiddenIn; }
    void arrive();  // ends the journey: in its cell, fully visible

    void addTokenToSprite(std::string_view textureName);

protected:
    void build() override;
    void ending() override;

    virtual void setSprite(rt::Container& /*into*/) const {}
    virtual void startIdling(rt::Container& /*pictures*/) {}  // animates what setSprite has just drawn
    virtual void changedFrom(const PieceLook& /*before*/) {}  // called after every update
    virtual bool drawFront(rt::Container& into) const;        // false: the piece has no front part
    virtual float frontAlpha() const;

    void explodeComponents(int explodeCount);
    std::string linkNumber() const;             // the number in the piece's data, for editorText()
    rt::Name namedTexture(rt::Name key) const;  // the definition's texture for `key`, else the usual one
    static rt::Image& addPicture(rt::Container& into, std::string_view textureName, float side = 66);
    void greyInEditor(rt::DisplayObject&) const;
    void tintInEditor(rt::DisplayObject&, float amount) const;  // towards the piece's colour

private:
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;
    void setMod(ModifierType before);
    void setMolecule();
    void followComponents();
    ViewComponent* findComponent(ComponentType) const;
    template <class Visit> void forEachActiveComponent(Visit);
    void addFront();

    PieceLook _model;
    const Board& _board;
    rt::Container* _spriteContainer = nullptr;
    rt::Container* _pictures = nullptr;
    rt::Container* _ornaments = nullptr;
    ModifierView* _modifier = nullptr;
    TransMachineMoleculeElement* _molecule = nullptr;
    std::vector<rt::Ref<ViewComponent>> _components;
    int _latestHit = 0;  // number of the latest hit; model().explodeCount may have restarted at 0
    bool _inPlay = false;
    rt::Ref<rt::Container> _front;
    bool _throughCells = false;
    std::optional<Cell> _hiddenIn;
    rt::Scope _motion{*this}, _journey{*this};
};

}  // namespace game
