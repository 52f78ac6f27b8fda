#pragma once
#include "runtime/display/Container.h"
#include "runtime/paint/RenderTexture.h"

namespace game {

// Not in use: it prepares the textures for a pixel mask, but draws neither them nor its children. To mask a
// picture in a layout, use "Mask".
class PixelMaskDisplayObject : public rt::Container {
public:
    explicit PixelMaskDisplayObject(float scaleFactor = -1, bool animated = true)  // -1: as the stage
        : isAnimated(animated), _scaleFactor(scaleFactor) {}

    bool isAnimated;

    rt::DisplayObject* pixelMask() const { return _pixelMask.get(); }
    void setPixelMask(rt::Ref<rt::DisplayObject>);  // throws a LoadError if the mask has no area
    bool inverted() const { return _inverted; }
    void setInverted(bool);

    struct Textures {
        rt::RenderTexture picture, mask;
        std::string_view maskBlendMode;
    };
    const std::optional<Textures>& textures() const { return _textures; }

private:
    void build() override;
    void draw(rt::Painter&, const rt::Matrix&, rt::Look) override {}
    void refreshRenderTextures();

    float _scaleFactor;
    bool _inverted = false;
    rt::Ref<rt::DisplayObject> _pixelMask;
    std::optional<Textures> _textures;
};

}  // namespace game
