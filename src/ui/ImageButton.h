#pragma once
#include "runtime/display/Image.h"
#include "ui/ContainerButton.h"

namespace game {

class FLTextField;

// A button that consists of a picture and a label. Each of its states may have its own picture.
class TextureButton : public ContainerButton {
public:
    struct Faces {
        rt::Texture up, down, over, disabled;
    };
    explicit TextureButton(Faces = {});

    void setLabel(std::string_view);

protected:
    void draw(rt::Painter&, const rt::Matrix& toScreen, rt::Look) override;

    rt::Image* const _face;

private:
    Faces _faces;
    FLTextField* _label = nullptr;
};

// A TextureButton with another image over its middle.
class ImageButton : public TextureButton {
public:
    using TextureButton::TextureButton;

    rt::Image* image() const { return _image; }
    void setImage(rt::Ref<rt::Image>);  // removes the previous image
    void setImageOffset(rt::Point fromCentre);
    void setImageScale(float scaleX, float scaleY);

private:
    void placeImage();

    rt::Image* _image = nullptr;
    rt::Point _imageOffset;
    rt::Point _imageScale{1, 1};
};

}  // namespace game
