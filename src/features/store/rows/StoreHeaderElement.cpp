#include "features/store/rows/StoreHeaderElement.h"

#include "runtime/display/FrameClip.h"

namespace game {

static constexpr float FRAMES_A_SECOND = 12;

void StoreHeaderElement::bind(rt::Binder& b) {
    StoreUIBuilderUIElement::bind(b);
    b.need("text", _text);
    b.need("lightningsLeft", _lightningsLeft);
    b.need("lightningsRight", _lightningsRight);
}

void StoreHeaderElement::build() {
    StoreUIBuilderUIElement::build();
    setName(_row.name + "_" + _row.type);
    _text->setText(localized(_row.title));
    std::vector<rt::Texture> frames;
    for (const char* number : {"1", "2", "3", "4"})
        frames.push_back(texture(std::string("batteryPackLightning_blue").append(number)));
    for (rt::Container* side : {_lightningsLeft, _lightningsRight}) {
        _clips.push_back(&side->add<rt::FrameClip>(frames, FRAMES_A_SECOND));
        _clips.back()->alignPivot();
        _clips.back()->play();
        std::ranges::reverse(frames);
    }
}

void StoreHeaderElement::startAnimations() {
    StoreUIBuilderUIElement::startAnimations();
    for (rt::FrameClip* clip : _clips) clip->play();
}

void StoreHeaderElement::stopAnimations() {
    StoreUIBuilderUIElement::stopAnimations();
    for (rt::FrameClip* clip : _clips) clip->pause();
}

}  // namespace game
