#include "ui/ImageButton.h"

#include "runtime/layout/LayoutElement.h"
#include "services/texts/FontsManager.h"
#include "ui/FLTextField.h"

namespace game {

namespace {

constexpr float LABEL_SHARE = 0.4f;  // the label's font size, as a share of the button's height

rt::Ref<rt::DisplayObject> fromLayout(rt::LayoutElement& element) {
    auto button = rt::make<ImageButton>(
        TextureButton::Faces{element.takeTexture(), element.takeTexture("downState"),
                             element.takeTexture("overState"), element.takeTexture("disabledState")});
    if (element.has("label")) button->setLabel(element.take("label").toString());
    if (element.has("image")) button->setImage(rt::make<rt::Image>(element.takeTexture("image")));
    button->setImageOffset({element.take("imageX").toFloat(), element.take("imageY").toFloat()});
    button->setImageScale(element.take("imageScaleX").toFloat(1), element.take("imageScaleY").toFloat(1));
    return button;
}

const rt::LayoutClasses::Entry ENTRY{"ImageButton", fromLayout};

}  // namespace

TextureButton::TextureButton(Faces faces) : _face(&add<rt::Image>(faces.up)), _faces(std::move(faces)) {
    if (_faces.down) scaleWhenDown = 1;
    if (_faces.disabled) alphaWhenDisabled = 1;
}

void TextureButton::setLabel(std::string_view text) {
    if (!_label) {
        const rt::Size box = _face->box();
        const rt::TextFormat format{.font = std::string(Fonts::contemp_white_86),
                                    .size = box.height * LABEL_SHARE};
        _label = &add<FLTextField>(box.width, box.height, "", format);
        _label->setAutoScale(true);
    }
    _label->setText(text);
}

void TextureButton::draw(rt::Painter& painter, const rt::Matrix& toScreen, rt::Look look) {
    const rt::Texture* byState[] = {&_faces.up, &_faces.down, &_faces.over, &_faces.disabled};
    const rt::Texture& wanted = *byState[int(state())];
    _face->setTexture(wanted ? wanted : _faces.up, rt::Image::Fit::KeepSize);
    ContainerButton::draw(painter, toScreen, look);
}

void ImageButton::setImage(rt::Ref<rt::Image> image) {
    if (_image && _image != image.get()) _image->dispose();
    _image = image ? &addChild(image) : nullptr;
    placeImage();
}

void ImageButton::setImageOffset(rt::Point fromCentre) {
    _imageOffset = fromCentre;
    placeImage();
}

void ImageButton::setImageScale(float scaleX, float scaleY) {
    _imageScale = {scaleX, scaleY};
    placeImage();
}

void ImageButton::placeImage() {
    if (!_image) return;
    _image->alignPivot();
    _image->setPosition(_face->bounds().center() + _imageOffset);
    _image->setScale(_imageScale.x, _imageScale.y);
}

}  // namespace game
