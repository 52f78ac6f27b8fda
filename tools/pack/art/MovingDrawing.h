#pragma once
#include "core/Cache.h"
#include "core/Source.h"

namespace pack {

// A drawing that moves, as an animated WebP:
//
//     <svg viewBox="0 0 200 200" data-frames="48" data-fps="12">
//         <g frames-transform="0 translate(0 0); 24 translate(0 -8); 47 translate(0 0)">
//
// An attribute frames-X gives X its value at some frames, counted from 0. Between two of them, all its
// numbers change smoothly, with a slow start and a slow end.
std::string renderMovingDrawing(const Cache&, const Source&, int width, int height);

}  // namespace pack
