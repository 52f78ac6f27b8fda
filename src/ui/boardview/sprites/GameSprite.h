#pragma once
#include "board/model/PieceLook.h"
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"

namespace game {

class Board;

// Shows one piece as the eye should know it, which is up to a pass behind the rules. Its own space is its
// cell, from the top left corner; it stands at the cell's middle. Where it is belongs to the animations of a
// pass; how it wobbles, squashes and nudges is its own affair, and happens to spriteContainer.
class GameSprite : public rt::Container {
public:
    GameSprite(const PieceLook&, const Board&);

    const PieceLook& model() const { return _model; }
    const Board& board() const { return _board; }
    void update(const PieceLook&);    // it stays where it is
    void changeTo(const PieceLook&);  // and keeps its cell, too
    void setCell(Cell cell) { _model.cell = cell; }
    void refreshSprite();
    void resetPosition();
    void standAtItsMiddle();  // for its exit; one that covers several cells stands in the top left one
    rt::Ref<rt::Container> cloneSprite() const;  // a still copy, with its pivot in its middle

    virtual bool followsTheBoard() const { return false; }  // its look depends on more than its model
    int boardLayer() const { return _model.definition->boardLayer; }
    rt::Ref<rt::DisplayObject> front() const { return _front; }  // what it shows above the fruit, if anything
    rt::Container& spriteContainer() const { return *_spriteContainer; }

    virtual void showWork() {}                       // the rules say that it has changed, or done its job
    void shake(float rotationOffset, int sign = 0);  // 0: to either side
    void land();
    void failmove(rt::Point target);
    void wiggle(rt::Point offset);
    void passBy(float scale, double seconds);  // in a swap one piece is lifted and the other ducks
    void recoil(rt::Point offset, double delay);
    void flinch();
    void tremble();
    void setPressed(bool);
    void standStill();

    // A journey ends the one before it. On the way it may be seen only through the playable cells, and not in
    // the cell `hiddenIn`.
    rt::Tween& travel(double seconds);
    void showThroughCells(std::optional<Cell> hiddenIn);
    std::optional<Cell> hiddenIn() const { return _hiddenIn; }
    void arrive();  // in its cell, and whole again

    void addTokenToSprite(std::string_view textureName);

protected:
    void build() override;
    void ending() override;

    virtual void setSprite(rt::Container& /*into*/) const {}
    virtual void startIdling(rt::Container& /*pictures*/) {}  // what setSprite has just drawn
    virtual std::string editorText() const { return {}; }
    virtual rt::Point editorTextOffset() const { return {}; }

    bool inEditor() const;
    rt::Name namedTexture(rt::Name key) const;  // of its definition's textures; else its layer's
    static rt::Image& addPicture(rt::Container& into, std::string_view textureName, float side = 66);
    void greyInEditor(rt::DisplayObject&) const;

private:
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;
    void setMod(rt::Container& into) const;
    void setText();
    void addFront();

    PieceLook _model;
    const Board& _board;
    rt::Container* _spriteContainer = nullptr;
    rt::Container* _pictures = nullptr;
    rt::Container* _textContainer = nullptr;
    rt::Ref<rt::Container> _front;
    bool _throughCells = false;
    std::optional<Cell> _hiddenIn;
    rt::Scope _motion{*this}, _journey{*this};
};

}  // namespace game
