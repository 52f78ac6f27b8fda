#include "runtime/display/Stage.h"

namespace rt {

void Stage::setLogicalSize(Size size) {
    require(size.width > 0 && size.height > 0, "the stage needs an area");
    _followsWindow = false;
    resize(size);
}

void Stage::setWindowSize(Size pixels) {
    if (pixels == _windowSize || pixels.width < 1 || pixels.height < 1) return;
    _windowSize = pixels;
    send(WINDOW_RESIZE, pixels);
    if (_followsWindow) resize(pixels);
}

void Stage::resize(Size size) {
    if (std::exchange(_size, size) != size) send(RESIZE, size);
}

float Stage::pixelsPerUnit() const {
    return std::min(_windowSize.width / _size.width, _windowSize.height / _size.height);
}

Matrix Stage::toWindow() const {
    const float scale = pixelsPerUnit();
    return {scale,
            0,
            0,
            scale,
            std::floor((_windowSize.width - _size.width * scale) / 2 + 0.01f),
            std::floor((_windowSize.height - _size.height * scale) / 2 + 0.01f)};
}

DisplayObject* Stage::hitTest(Point point) {
    if (!answersTouch()) return nullptr;
    DisplayObject* hit = Container::hitTest(point);
    return hit ? hit : this;
}

}  // namespace rt
