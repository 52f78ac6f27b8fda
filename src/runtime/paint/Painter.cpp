#include "runtime/paint/Painter.h"

#include "runtime/Runtime.h"
#include "runtime/paint/TexturePage.h"

namespace rt {
namespace {

Color multiply(Color a, Color b) {
    if (a == WHITE || b == WHITE) return a & b;
    const auto channel = [&](int shift) { return (a >> shift & 255) * (b >> shift & 255) / 255 << shift; };
    return channel(16) | channel(8) | channel(0);
}

Pixel pixelOf(Look look) {
    const unsigned alpha = unsigned(std::clamp(look.alpha, 0.f, 1.f) * 255 + 0.5f);
    const auto channel = [&](int shift) { return std::uint8_t((look.tint >> shift & 255) * alpha / 255); };
    return {channel(16), channel(8), channel(0), std::uint8_t(look.blend == BlendMode::Add ? 0 : alpha)};
}

Vertex between(const Vertex& from, const Vertex& to, float share) {
    const auto mixed = [&](float a, float b) { return a + (b - a) * share; };
    const auto channel = [&](std::uint8_t Pixel::*of) {
        return std::uint8_t(mixed(from.color.*of, to.color.*of) + 0.5f);
    };
    return {mixed(from.x, to.x),
            mixed(from.y, to.y),
            mixed(from.u, to.u),
            mixed(from.v, to.v),
            {channel(&Pixel::r), channel(&Pixel::g), channel(&Pixel::b), channel(&Pixel::a)},
            from.layer};
}

// A quad, and what is left of it after up to four cuts.
struct Polygon {
    Vertex corners[12];
    int count = 0;

    // Keeps the side on which (coordinate - edge) * side is not negative.
    Polygon cut(float Vertex::*coordinate, float edge, float side) const {
        Polygon kept;
        for (int i = 0; i < count && kept.count + 2 <= int(std::size(corners)); ++i) {
            const Vertex &from = corners[i], &to = corners[(i + 1) % count];
            const float here = (from.*coordinate - edge) * side, there = (to.*coordinate - edge) * side;
            if (here >= 0) kept.corners[kept.count++] = from;
            if ((here >= 0) != (there >= 0))
                kept.corners[kept.count++] = between(from, to, here / (here - there));
        }
        return kept;
    }
};

}  // namespace

Look operator*(Look outer, Look inner) {
    return {outer.alpha * inner.alpha, multiply(outer.tint, inner.tint),
            inner.blend == BlendMode::Inherit ? outer.blend : inner.blend};
}

Painter::Painter(Drawing& into, const Rect& area)
    : _store(runtime().pages()), _drawing(into), _serial(_store.nextSerial()) {
    _drawing.clear();
    _drawing.clips.push_back(area);
}

void Painter::image(const Texture& texture, const Matrix& toScreen, Look look) {
    useBlend(look.blend);
    const Pixel color = pixelOf(look);
    textured(texture, texture.content(), texture.content(), toScreen, color, color);
}

void Painter::shadedImage(const Texture& texture, const Matrix& toScreen, Look top, Look bottom) {
    useBlend(top.blend);
    textured(texture, texture.content(), texture.content(), toScreen, pixelOf(top), pixelOf(bottom));
}

void Painter::image(const Texture& texture, const Rect& source, const Rect& target, const Matrix& toScreen,
                    Look look) {
    if (source.empty() || target.empty()) return;
    // The transparent border that was trimmed off the texture is not drawn.
    const Rect kept = source.intersected(texture.content());
    const float scaleX = target.width / source.width, scaleY = target.height / source.height;
    const Rect shown{target.x + (kept.x - source.x) * scaleX, target.y + (kept.y - source.y) * scaleY,
                     kept.width * scaleX, kept.height * scaleY};
    useBlend(look.blend);
    const Pixel color = pixelOf(look);
    textured(texture, kept, shown, toScreen, color, color);
}

void Painter::textured(const Texture& texture, const Rect& source, const Rect& target, const Matrix& toScreen,
                       Pixel top, Pixel bottom) {
    if (!texture || source.empty()) return;
    const PagePlace& place = use(texture.page());
    const Point first = Point{float(place.x), float(place.y)} + texture.pixelOrigin() +
                        (source.origin() - texture.content().origin()) * texture.scale();
    const Point last = first + Point{source.width, source.height} * texture.scale();
    const auto corner = [&](float x, float y, float u, float v, Pixel color) {
        const Point at = toScreen.apply(Point{x, y});
        return Vertex{at.x, at.y, u, v, color, float(place.layer)};
    };
    emit({corner(target.x, target.y, first.x, first.y, top),
          corner(target.right(), target.y, last.x, first.y, top),
          corner(target.right(), target.bottom(), last.x, last.y, bottom),
          corner(target.x, target.bottom(), first.x, last.y, bottom)});
}

void Painter::fill(const std::array<Corner, 4>& corners, const Matrix& toScreen) {
    useBlend(corners[0].look.blend);
    const PagePlace& white = use(_store.white());
    Vertex quad[4];
    for (int i = 0; i < 4; ++i) {
        const Point at = toScreen.apply(corners[i].at);
        quad[i] = {at.x,
                   at.y,
                   float(white.x) + 0.5f,
                   float(white.y) + 0.5f,
                   pixelOf(corners[i].look),
                   float(white.layer)};
    }
    emit(quad);
}

const PagePlace& Painter::use(TexturePage& page) {
    if (std::exchange(page._lastPainter, _serial) != _serial) {
        _drawing.pages.emplace_back(&page);
        _store.place(page);
    }
    const PagePlace& place = page.place();
    _state.spareLayer = _store.isSpare(place.layer) ? place.layer : 0;
    return place;
}

void Painter::useBlend(BlendMode blend) {
    _state.blend = blend == BlendMode::Screen || blend == BlendMode::Erase ? blend : BlendMode::Normal;
}

void Painter::emit(const Vertex (&quad)[4]) {
    const Rect& clip = _drawing.clips.back();
    const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
    const auto [top, bottom] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
    if (!(right > clip.x && left < clip.right() && bottom > clip.y && top < clip.bottom())) return;

    if (left >= clip.x && right <= clip.right() && top >= clip.y && bottom <= clip.bottom())
        append(quad[0], quad[1], quad[2], quad[3]);
    else
        emitClipped(quad);
}

void Painter::emitClipped(const Vertex (&quad)[4]) {
    const Rect& clip = _drawing.clips.back();
    const Polygon kept = Polygon{{quad[0], quad[1], quad[2], quad[3]}, 4}
                             .cut(&Vertex::x, clip.x, 1)
                             .cut(&Vertex::x, clip.right(), -1)
                             .cut(&Vertex::y, clip.y, 1)
                             .cut(&Vertex::y, clip.bottom(), -1);
    const Vertex* fan = kept.corners;
    for (int i = 1; i + 1 < kept.count; i += 2)
        append(fan[0], fan[i], fan[i + 1], fan[std::min(i + 2, kept.count - 1)]);
}

void Painter::append(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    auto& batches = _drawing.batches;
    if (batches.empty() || batches.back().state != _state)
        batches.push_back({.state = _state, .firstQuad = int(_drawing.vertices.size() / 4)});
    ++batches.back().quads;
    for (const Vertex* vertex : {&a, &b, &c, &d}) _drawing.vertices.push_back(*vertex);
}

void Painter::pushClip(const Rect& onScreen) {
    _drawing.clips.push_back(_drawing.clips.back().intersected(onScreen));
}

void Painter::popClip() {
    _drawing.clips.pop_back();
}

void Painter::pushColorMatrix(const ColorMatrix& matrix) {
    auto& matrices = _drawing.colorMatrices;
    _drawing.outerStates.push_back(_state);
    const ColorMatrix combined = _state.colorMatrix < 0 ? matrix : matrices[_state.colorMatrix] * matrix;
    if (matrices.empty() || matrices.back() != combined) matrices.push_back(combined);
    _state.colorMatrix = int(matrices.size()) - 1;
}

void Painter::popColorMatrix() {
    popState();
}

void Painter::beginMask() {
    // A mask within another mask is drawn through the outer one, into a buffer that is not in use.
    _drawing.outerStates.push_back(_state);
    _state = {.mask = _state.mask, .target = std::max(_state.mask, _state.target) + 1};
    _drawing.batches.push_back({_state, true, int(_drawing.vertices.size() / 4)});
}

void Painter::applyMask() {
    const int buffer = _state.target;
    _state = _drawing.outerStates.back();
    _state.mask = buffer;
}

void Painter::endMask() {
    popState();
}

void Painter::popState() {
    _state = _drawing.outerStates.back();
    _drawing.outerStates.pop_back();
}

}  // namespace rt
