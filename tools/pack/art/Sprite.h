#pragma once
#include "art/Picture.h"
#include "core/Job.h"

#include <array>

namespace pack {

// How a drawing becomes a texture.
struct ArtSettings {
    double pixelsPerUnit = 1;  // stage pixels for each unit of the drawing
    double sharpness = 1;      // the fewest texture pixels for each stage pixel
    bool trim = true;
    bool seldom = false;  // kept off the pages that the scene draws all the time
};

// A picture on its way to a texture page.
struct Sprite {
    std::vector<std::string> names;
    Picture picture;
    PixelRect kept;    // the part of the picture that is stored
    double width = 0;  // of the whole picture, in stage pixels
    double height = 0;
    std::optional<std::array<double, 4>> slice;  // left, top, right and bottom margin, in stage pixels
    std::string shelf;  // the folder of a drawing that is seldom shown; each such folder has its own pages
};

// Renders `drawing.text` at the job's scale, or takes it from the cache; the view box gives its size.
// Trimming changes neither size nor origin, so parts of one drawing that are rendered one by one still fit
// together.
Sprite renderSprite(const Job&, const Source& drawing, const std::string& textureName, const ArtSettings&);

}  // namespace pack
