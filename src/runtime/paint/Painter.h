// From the display tree to triangles
//
// Objects describe themselves to a Painter, which turns them into one stream of quads in window pixels and
// cuts that stream into as few batches as it can. Three things keep a whole level screen in one or two draw
// calls. Texture pages lie in the layers of one array, so a change of texture is only another number in a
// vertex. Colours are premultiplied, so an additive picture is a normal one whose alpha is 0. And clip
// rectangles are applied here, to the few quads that cross an edge, so the GPU needs no scissor. Only masks,
// colour matrices, the blend modes Screen and Erase, and pages for which the array has no room begin a new
// batch. Nothing here calls GL: the Renderer takes the Drawing.
#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/paint/Drawing.h"
#include "runtime/paint/Texture.h"

namespace rt {

class PageStore;
struct PagePlace;

// Combines a parent's look with that of its child.
Look operator*(Look outer, Look inner);

class Painter {
public:
    Painter(Drawing& into, const Rect& area);  // empties the drawing

    // Draws the whole texture at its own size, or its part `source` stretched over `target`.
    void image(const Texture&, const Matrix& toScreen, Look);
    void image(const Texture&, const Rect& source, const Rect& target, const Matrix& toScreen, Look);
    void shadedImage(const Texture&, const Matrix& toScreen, Look top, Look bottom);

    struct Corner {
        Point at;
        Look look;
    };
    // The corners run clockwise. The first one's blend mode applies to all.
    void fill(const std::array<Corner, 4>&, const Matrix& toScreen);

    void pushClip(const Rect& onScreen);
    void popClip();
    void pushColorMatrix(const ColorMatrix&);
    void popColorMatrix();
    // What is painted between beginMask and applyMask is the mask of all that follows, until endMask.
    void beginMask();
    void applyMask();
    void endMask();

private:
    void textured(const Texture&, const Rect& source, const Rect& target, const Matrix&, Pixel top,
                  Pixel bottom);
    const PagePlace& use(TexturePage&);
    void useBlend(BlendMode);
    void popState();
    void emit(const Vertex (&quad)[4]);
    void emitClipped(const Vertex (&quad)[4]);
    void append(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);

    PageStore& _store;
    Drawing& _drawing;
    std::uint64_t _serial;
    DrawState _state;
};

}  // namespace rt
