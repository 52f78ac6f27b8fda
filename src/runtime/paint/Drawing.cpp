#include "runtime/paint/Drawing.h"

#include "runtime/paint/TexturePage.h"

#include <cstring>

namespace rt {

void Drawing::clear() {
    vertices.clear();
    batches.clear();
    colorMatrices.clear();
    pages.clear();
    clips.clear();
    outerStates.clear();
}

bool Drawing::looksLike(const Drawing& shown) const {
    if (vertices.size() != shown.vertices.size() || batches != shown.batches) return false;
    if (colorMatrices != shown.colorMatrices) return false;
    if (std::ranges::any_of(pages, [](const Ref<TexturePage>& page) { return page->needsWork(); }))
        return false;
    return vertices.empty() ||
           std::memcmp(vertices.data(), shown.vertices.data(), vertices.size() * sizeof(Vertex)) == 0;
}

}  // namespace rt
