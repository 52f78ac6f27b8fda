#include "runtime/gl/Renderer.h"

#include <GLES3/gl3.h>

namespace rt {
namespace {

enum TextureUnit { PAGES_UNIT, MASK_UNIT };

constexpr const char* VERTEX_SHADER = R"(#version 300 es
layout(location = 0) in vec4 placeAndPixel;
layout(location = 1) in vec4 vertexColor;
layout(location = 2) in float vertexLayer;
uniform vec4 view;
out vec2 uv;
out vec4 color;
flat out float layer;
void main() {
    uv = placeAndPixel.zw / 2048.0;
    color = vertexColor;
    layer = vertexLayer;
    gl_Position = vec4(placeAndPixel.xy * view.xy + view.zw, 0.0, 1.0);
})";
static_assert(MAX_TEXTURE_SIZE == 2048);

constexpr const char* FRAGMENT_HEAD = R"(#version 300 es
precision highp float;
uniform mediump sampler2DArray pages;
in vec2 uv;
in vec4 color;
flat in float layer;
out vec4 result;
)";

constexpr const char* PLAIN_SHADER = R"(
void main() { result = texture(pages, vec3(uv, layer)) * color; })";

constexpr const char* FANCY_SHADER = R"(
uniform mat3x4 colorMatrix;
uniform bool masked;
uniform sampler2D mask;
void main() {
    vec4 plain = texture(pages, vec3(uv, layer)) * color;
    result = vec4(clamp(plain * colorMatrix, 0.0, plain.a > 0.0 ? plain.a : 1.0), plain.a);
    if (masked) result *= texelFetch(mask, ivec2(gl_FragCoord.xy), 0).a;
})";

void attachShader(GLuint program, GLenum kind, std::initializer_list<const char*> sources) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, GLsizei(sources.size()), sources.begin(), nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
    glDeleteShader(shader);
}

void setBlend(BlendMode blend) {
    if (blend == BlendMode::Erase)
        glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
    else
        glBlendFunc(GL_ONE, blend == BlendMode::Screen ? GL_ONE_MINUS_SRC_COLOR : GL_ONE_MINUS_SRC_ALPHA);
}

void describeVertices() {
    const auto describe = [](GLuint index, GLint count, GLenum type, std::size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    describe(0, 4, GL_FLOAT, offsetof(Vertex, x));
    describe(1, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    describe(2, 1, GL_FLOAT, offsetof(Vertex, layer));
}

void usePages(GLuint texture) {
    glActiveTexture(GL_TEXTURE0 + PAGES_UNIT);
    glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
}

GLuint makeLayers(int count) {
    GLuint texture = 0;
    glGenTextures(1, &texture);
    usePages(texture);
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, MAX_TEXTURE_SIZE, MAX_TEXTURE_SIZE, count);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

// Around a page lies a gutter, one pixel wide, which repeats the page's outermost pixels. So each axis is
// copied in three stretches: the gutter before the page, the page, and the gutter after it.
struct Stretch {
    int source, target, length;
};

std::array<Stretch, 3> stretchesOf(int length, int gutter) {
    return {{{0, -1, gutter}, {0, 0, length}, {length - 1, length, gutter}}};
}

template <class F> void forPageAndGutter(const TexturePage& page, F copy) {
    for (const Stretch& down : stretchesOf(page.height(), page.gutterY()))
        for (const Stretch& across : stretchesOf(page.width(), page.gutterX()))
            if (down.length > 0 && across.length > 0) copy(across, down);
}

}  // namespace

Renderer::Renderer(PageStore& store)
    : _store(store), _plain(compile(PLAIN_SHADER)), _fancy(compile(FANCY_SHADER)) {
    GLuint buffers[2];
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    describeVertices();
    glGenFramebuffers(1, &_layerReader);
    glEnable(GL_BLEND);
    glDisable(GL_DITHER);
}

Renderer::Program Renderer::compile(const char* fragmentShader) {
    const GLuint id = glCreateProgram();
    attachShader(id, GL_VERTEX_SHADER, {VERTEX_SHADER});
    attachShader(id, GL_FRAGMENT_SHADER, {FRAGMENT_HEAD, fragmentShader});
    glLinkProgram(id);
    GLint linked = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &linked);
    if (!linked) {
        char reason[1024] = "";
        glGetProgramInfoLog(id, sizeof reason, nullptr, reason);
        throw LoadError(std::string("the graphics driver refuses our shaders: ") + reason);
    }
    glUseProgram(id);
    glUniform1i(glGetUniformLocation(id, "pages"), PAGES_UNIT);
    glUniform1i(glGetUniformLocation(id, "mask"), MASK_UNIT);
    return {id, glGetUniformLocation(id, "view"), glGetUniformLocation(id, "colorMatrix"),
            glGetUniformLocation(id, "masked")};
}

void Renderer::Canvas::reserve(int wantedWidth, int wantedHeight) {
    if (wantedWidth <= width && wantedHeight <= height) return;
    width = std::max(width, wantedWidth);
    height = std::max(height, wantedHeight);
    glDeleteTextures(1, &texture);
    glGenTextures(1, &texture);
    glActiveTexture(GL_TEXTURE0 + MASK_UNIT);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    if (!framebuffer) glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
}

// ---- drawing ----

void Renderer::drawToWindow(const Drawing& drawing, int width, int height, Color background) {
    uploadPagesOf(drawing);
    drawFrame(drawing, {0, width, height, true}, background);
}

Bitmap Renderer::drawToBitmap(const Drawing& drawing, int width, int height,
                              std::optional<Color> background) {
    uploadPagesOf(drawing);
    _scratch.reserve(width, height);
    drawFrame(drawing, {_scratch.framebuffer, width, height, false}, background);

    Bitmap bitmap(width, height);
    glBindFramebuffer(GL_FRAMEBUFFER, _scratch.framebuffer);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, bitmap.pixels.data());
    if (background)
        for (Pixel& pixel : bitmap.pixels) pixel.a = 255;
    return bitmap;
}

void Renderer::drawFrame(const Drawing& drawing, const Target& target, std::optional<Color> background) {
    const auto channel = [&](int shift) { return float(background.value_or(0) >> shift & 255) / 255; };
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glClearColor(channel(16), channel(8), channel(0), background ? 1 : 0);
    glClear(GL_COLOR_BUFFER_BIT);
    submit(drawing, target);
}

void Renderer::submit(const Drawing& drawing, const Target& target) {
    reserveIndices(int(drawing.vertices.size() / 4));
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(drawing.vertices.size() * sizeof(Vertex)),
                 drawing.vertices.data(), GL_STREAM_DRAW);
    glViewport(0, 0, target.width, target.height);
    glClearColor(0, 0, 0, 0);

    for (const Drawing::Batch& batch : drawing.batches) {
        applyState(drawing, batch.state, target);
        if (batch.clearsTarget) glClear(GL_COLOR_BUFFER_BIT);
        glDrawElements(GL_TRIANGLES, batch.quads * 6, GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(std::size_t(batch.firstQuad) * 6 * sizeof(GLuint)));
    }
}

void Renderer::applyState(const Drawing& drawing, const DrawState& state, const Target& target) {
    if (state.target > int(_masks.size())) _masks.resize(std::size_t(state.target));
    if (state.target) _masks[state.target - 1].reserve(target.width, target.height);
    glBindFramebuffer(GL_FRAMEBUFFER,
                      state.target ? _masks[state.target - 1].framebuffer : target.framebuffer);
    glActiveTexture(GL_TEXTURE0 + MASK_UNIT);
    glBindTexture(GL_TEXTURE_2D, state.mask ? _masks[state.mask - 1].texture : 0);
    // A spare layer is a texture of its own, which has only layer 0. The vertices hold a higher number, but
    // GL clamps it to 0.
    usePages(state.spareLayer ? find(state.spareLayer).texture : _array);
    setBlend(state.blend);

    const bool fancy = state.mask || state.colorMatrix >= 0;
    const Program& program = fancy ? _fancy : _plain;
    const float down = target.bottomUp ? -1 : 1;
    glUseProgram(program.id);
    glUniform4f(program.view, 2.f / float(target.width), down * 2 / float(target.height), -1, -down);
    if (!fancy) return;
    const ColorMatrix matrix =
        state.colorMatrix >= 0 ? drawing.colorMatrices[state.colorMatrix] : ColorMatrix();
    glUniformMatrix3x4fv(program.colorMatrix, 1, GL_FALSE, matrix.values.data());
    glUniform1i(program.masked, state.mask != 0);
}

void Renderer::reserveIndices(int quads) {
    if (quads <= _indexedQuads) return;
    _indexedQuads = std::max(2 * quads, 4096);
    std::vector<GLuint> indices;
    for (GLuint quad = 0; quad < GLuint(_indexedQuads); ++quad)
        for (const GLuint corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(GLuint)), indices.data(),
                 GL_STATIC_DRAW);
}

// ---- pages ----

void Renderer::uploadPagesOf(const Drawing& drawing) {
    if (!drawing.pages.empty()) reserveLayers();
    for (const auto& page : drawing.pages) upload(*page);
}

void Renderer::upload(TexturePage& page) {
    if (!page.needsWork()) return;
    _store.place(page);
    reserveLayers();
    const TexturePage::Work work = page.takeWork();
    for (const Drawing& drawing : work.drawings) uploadPagesOf(drawing);

    const auto [texture, layer] = find(page.place().layer);
    usePages(texture);
    if (work.fill) fill(page, layer);
    for (const auto& [x, y, pixels] : work.patches)
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, page.place().x + x, page.place().y + y, layer, pixels.width,
                        pixels.height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.pixels.data());
    if (!work.drawings.empty()) drawInto(page, work.drawings);
}

void Renderer::reserveLayers() {
    if (!_array) _array = makeLayers(_store.layersInArray());
    for (const PixelMove& each : _store.takeMoves()) move(each);

    const auto spares = std::size_t(_store.layers() - _store.layersInArray());
    for (; _spares.size() > spares; _spares.pop_back()) glDeleteTextures(1, &_spares.back());
    while (_spares.size() < spares) _spares.push_back(makeLayers(1));
}

Renderer::Layer Renderer::find(int layer) const {
    if (!_store.isSpare(layer)) return {_array, layer};
    return {_spares[std::size_t(layer - _store.layersInArray())], 0};
}

void Renderer::readFrom(Layer layer) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, _layerReader);
    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, layer.texture, 0, layer.number);
}

void Renderer::move(const PixelMove& move) {
    const auto [texture, layer] = find(move.to.layer);
    readFrom(find(move.from.layer));
    usePages(texture);
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, move.to.x, move.to.y, layer, move.from.x, move.from.y,
                        move.width, move.height);
}

void Renderer::fill(TexturePage& page, int layer) {
    Bitmap bitmap = page.load();
    const PagePlace& place = page.place();
    glPixelStorei(GL_UNPACK_ROW_LENGTH, bitmap.width);
    forPageAndGutter(page, [&](Stretch across, Stretch down) {
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x + across.target, place.y + down.target, layer,
                        across.length, down.length, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        &bitmap.at(across.source, down.source));
    });
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

// A texture cannot be drawn into while it is drawn from, so the page goes to the scratch canvas and back.
void Renderer::drawInto(const TexturePage& page, const std::vector<Drawing>& drawings) {
    const PagePlace& place = page.place();
    const Layer layer = find(place.layer);
    const int width = page.width(), height = page.height();
    _scratch.reserve(width, height);
    readFrom(layer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _scratch.framebuffer);
    glBlitFramebuffer(place.x, place.y, place.x + width, place.y + height, 0, 0, width, height,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);

    for (const Drawing& drawing : drawings) submit(drawing, {_scratch.framebuffer, width, height, false});

    glBindFramebuffer(GL_FRAMEBUFFER, _scratch.framebuffer);
    usePages(layer.texture);
    forPageAndGutter(page, [&](Stretch across, Stretch down) {
        glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x + across.target, place.y + down.target,
                            layer.number, across.source, down.source, across.length, down.length);
    });
}

}  // namespace rt
