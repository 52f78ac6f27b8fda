#include "art/Svg.h"

#include "Recipes.h"
#include "data/Errors.h"

#include <cstring>
#include <librsvg/rsvg.h>
#include <memory>
#include <zlib.h>

namespace pack {
namespace {

template <class T, auto release> using Owned = std::unique_ptr<T, decltype([](T* p) { release(p); })>;

[[noreturn]] void fail(const std::string& origin, GError* error) {
    const Owned<GError, g_error_free> owned(error);
    throw rt::LoadError(origin + ":1: cannot be drawn: " + (error ? error->message : "no reason given"));
}

// The library keeps the view box's proportions, so this stretches the drawing to the rounded size.
RsvgRectangle fitViewBox(RsvgHandle* drawing, cairo_t* canvas, const Picture& picture) {
    gboolean hasViewBox = false;
    RsvgRectangle box{};
    rsvg_handle_get_intrinsic_dimensions(drawing, nullptr, nullptr, nullptr, nullptr, &hasViewBox, &box);
    const double width = picture.width;
    if (!hasViewBox || box.width <= 0 || box.height <= 0) return {0, 0, width, double(picture.height)};
    const double height = width * box.height / box.width;
    cairo_scale(canvas, 1, picture.height / height);
    return {0, 0, width, height};
}

void draw(const std::string& svg, Picture& picture, const std::string& origin) {
    GError* error = nullptr;
    const Owned<RsvgHandle, g_object_unref> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!drawing) fail(origin, error);

    auto* pixels = reinterpret_cast<unsigned char*>(picture.pixels.data());
    const Owned<cairo_surface_t, cairo_surface_destroy> surface(cairo_image_surface_create_for_data(
        pixels, CAIRO_FORMAT_ARGB32, picture.width, picture.height, picture.width * 4));
    const Owned<cairo_t, cairo_destroy> canvas(cairo_create(surface.get()));
    const RsvgRectangle viewport = fitViewBox(drawing.get(), canvas.get(), picture);
    if (!rsvg_handle_render_document(drawing.get(), canvas.get(), &viewport, &error)) fail(origin, error);
    cairo_surface_flush(surface.get());
}

std::string deflated(const Picture& picture) {
    uLongf size = compressBound(picture.pixels.size() * 4);
    std::string bytes(size, 0);
    compress2(reinterpret_cast<Bytef*>(bytes.data()), &size,
              reinterpret_cast<const Bytef*>(picture.pixels.data()), picture.pixels.size() * 4, Z_BEST_SPEED);
    bytes.resize(size);
    return bytes;
}

void inflateInto(Picture& picture, const std::string& bytes) {
    uLongf size = picture.pixels.size() * 4;
    uncompress(reinterpret_cast<Bytef*>(picture.pixels.data()), &size,
               reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
}

}  // namespace

Picture renderSvg(const Cache& cache, const std::string& svg, int width, int height,
                  const std::string& origin) {
    Picture picture(width, height);
    const Digest digest = Digest(SVG_RECIPE).add(LIBRSVG_VERSION).add(svg).add(width).add(height);
    const std::string bytes = cache.get(digest, [&] {
        draw(svg, picture, origin);
        return deflated(picture);
    });
    inflateInto(picture, bytes);
    return picture;
}

}  // namespace pack
