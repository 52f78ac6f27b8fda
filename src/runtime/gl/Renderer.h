#pragma once
#include "runtime/paint/TexturePage.h"

namespace rt {

// Draws what a Painter prepared, with OpenGL ES 3. Its GL objects end with the context.
class Renderer {
public:
    explicit Renderer(PageStore&);  // a context must be current
    Renderer(const Renderer&) = delete;

    void drawToWindow(const Drawing&, int width, int height, Color background);
    Bitmap drawToBitmap(const Drawing&, int width, int height, std::optional<Color> background);
    void upload(TexturePage&);  // only what the GPU still lacks

private:
    struct Program {
        unsigned id = 0;
        int view = -1, colorMatrix = -1, masked = -1;
    };
    // A texture to draw into.
    struct Canvas {
        unsigned texture = 0, framebuffer = 0;
        int width = 0, height = 0;

        void reserve(int width, int height);
    };
    struct Layer {
        unsigned texture;
        int number;  // the layer's index in that texture
    };
    struct Target {
        unsigned framebuffer;
        int width, height;
        bool bottomUp;
    };

    static Program compile(const char* fragmentShader);
    void drawFrame(const Drawing&, const Target&, std::optional<Color> background);
    void submit(const Drawing&, const Target&);
    void applyState(const Drawing&, const DrawState&, const Target&);
    void reserveIndices(int quads);
    void uploadPagesOf(const Drawing&);
    void reserveLayers();
    Layer find(int layer) const;
    void readFrom(Layer);
    void move(const PixelMove&);
    void fill(TexturePage&, int layer);
    void drawInto(const TexturePage&, const std::vector<Drawing>&);

    PageStore& _store;
    Program _plain, _fancy;
    unsigned _array = 0, _layerReader = 0;
    std::vector<unsigned> _spares;  // when the array is full, each further layer is a texture of its own
    int _indexedQuads = 0;
    Canvas _scratch;
    std::vector<Canvas> _masks;
};

}  // namespace rt
