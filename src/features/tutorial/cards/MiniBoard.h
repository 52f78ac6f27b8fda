// The small board on a card, and the moves that its scenes consist of
//
// A scene is a script that places pictures on cells and moves them, in an endless loop. Rows count from the
// top here, and negative ones lie above the board. The board is scaled as a whole, so a cell is 68 units
// whatever the card's size, and every picture turns about its middle. A move starts when it is called; the
// script may await its end. Everything stops when the board is destroyed.
#pragma once
#include "board/model/Cell.h"
#include "runtime/clock/Script.h"
#include "runtime/display/FrameClip.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

class MiniBoard : public rt::Container {
public:
    using Text = std::string_view;
    using Pieces = std::vector<rt::Image*>;
    using Cells = std::initializer_list<Cell>;
    enum class Shown { Yes, No, Faded };  // a faded piece appears as it falls

    static constexpr double _transitionSpeed = 0.6;
    static constexpr rt::Message<> ARRIVED{"arrived"};  // the card has slid in

    explicit MiniBoard(Cell size) : _size(size) {}
    static rt::Point centreOf(Cell);
    rt::Rect area() const;
    int page = 0;  // of the card's text, from 0

    // ---- pictures: later ones cover earlier ones ----
    rt::Image& piece(Text texture);
    Pieces pieces(Text texture, int count = 3);
    rt::FrameClip& clip(Text prefix, float fps);  // plays once
    template <class T, class... Args> T& keep(Args&&... args) {
        const auto made = rt::make<T>(std::forward<Args>(args)...);
        _kept.push_back(made);
        return *made;
    }

    void initPiece(rt::DisplayObject&, Cell, Shown = Shown::Yes);  // upright, in its original size
    void initPieces(const Pieces&, Cells, Shown = Shown::Yes);
    void initBlock(const Pieces&, Cell topLeft, Shown = Shown::Yes);  // in rows of three
    void initExplosion(rt::FrameClip&, Cell, Shown = Shown::Yes);     // one cell large; in front of pictures
    static void centerPivot(rt::DisplayObject& picture) { picture.alignPivot(); }
    static void hidePiece(rt::DisplayObject& picture) { picture.setVisible(false); }
    static void showPiece(rt::DisplayObject& picture) { picture.setVisible(true); }
    static void hidePieces(const Pieces&);
    static void showPieces(const Pieces&);
    static void redraw(rt::Image&, Text texture);
    static void redraw(const Pieces&, Text texture);

    // ---- moves ----
    using Object::after, Object::timeline, Object::tween;
    rt::Pause wait(double seconds = _transitionSpeed) { return {scope(), seconds}; }
    rt::Until arrival() { return {scope(), *this, ARRIVED}; }
    rt::Tween& move(rt::DisplayObject&, Cell by);
    rt::Tween& swap(rt::DisplayObject&, rt::DisplayObject&);
    rt::Tween& fall(const Pieces&, int rows);
    rt::Tween& launch(rt::DisplayObject&, const rt::DisplayObject& from, Cell to, double seconds = 1);
    rt::Until revealAnimation(rt::FrameClip&);  // from its first picture to its last
    static void removeAnimation(rt::FrameClip&);

    // ---- effects: in front of all pictures ----
    void match(const Pieces&, Text color = "red");  // the pieces burst
    void explodePiece(const rt::DisplayObject&, Text color = "red");
    void playParticles(const rt::DisplayObject& at, PresetKeys keys) { playParticles(at.position(), keys); }
    void playParticles(rt::Point, PresetKeys, double delay = 0);
    void addEmitter(rt::Name, rt::Point);
    void addEmitters(PresetKeys, rt::Point);
    void removeEmitter(rt::Name);
    void removeEmitters(PresetKeys);
    rt::FrameClip& playOnce(Text prefix, float fps, rt::Point, float scale);  // removed when it ends
    void showDoubled(const rt::DisplayObject&);                               // "x2"
    rt::Container& pictures() const { return *_pictures; }
    rt::Container& effects() const { return *_effects; }
    rt::Container& floor() const { return *_floor; }  // behind all pictures, and only visible on the tiles
    ParticleField& field() const { return *_field; }

private:
    void build() override;

    Cell _size;
    rt::Container *_floor = nullptr, *_pictures = nullptr, *_effects = nullptr;
    ParticleField* _field = nullptr;
    std::vector<rt::Ref<rt::DisplayObject>> _kept;
    std::unordered_map<rt::Name, rt::Ref<ParticleEmitter>> _emitters;
};

// Registers scenes beside their scripts: `const CardScenes SCENES{{"simpleMatchFtue", matchOfThree}, ...};`
class CardScenes {
public:
    using Scene = rt::Script (*)(MiniBoard&);
    CardScenes(std::initializer_list<std::pair<const std::string_view, Scene>>);
    static Scene of(std::string_view cardName);
};

}  // namespace game
