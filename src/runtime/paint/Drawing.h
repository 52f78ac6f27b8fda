#pragma once
#include "runtime/display/DisplayObject.h"
#include "runtime/paint/ColorMatrix.h"
#include "runtime/paint/Texture.h"

#include <vector>

namespace rt {

struct Vertex {
    float x, y;
    float u, v;  // position in the texture layer, in pixels
    Pixel color;
    float layer;
};

struct DrawState {
    BlendMode blend = BlendMode::Normal;
    int colorMatrix = -1;  // an index into Drawing::colorMatrices; -1: none
    int mask = 0;          // the mask buffer that is applied; 0 for none
    int target = 0;        // the mask buffer that is drawn into; 0 for the picture itself
    // 0 if the texture's page is in the texture array. If the array has no room for the page, PageStore puts
    // the page into a spare layer, and this is the number of that layer.
    int spareLayer = 0;

    bool operator==(const DrawState&) const = default;
};

// One picture, ready for the GPU. Its vectors are reused for the next picture, so a frame allocates nothing.
struct Drawing {
    struct Batch {
        DrawState state;
        bool clearsTarget = false;
        int firstQuad = 0, quads = 0;

        bool operator==(const Batch&) const = default;
    };

    std::vector<Vertex> vertices;  // four for each quad
    std::vector<Batch> batches;
    std::vector<ColorMatrix> colorMatrices;
    std::vector<Ref<TexturePage>> pages;

    // The painter's stacks. They are kept here so that their memory is reused, too.
    std::vector<Rect> clips;
    std::vector<DrawState> outerStates;

    void clear();
    bool looksLike(const Drawing&) const;
};

}  // namespace rt
