#include "ui/boardview/gesture/GestureManager.h"

namespace game {

GestureManager::GestureManager(rt::DisplayObject& container) {
    on(container, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
}

void GestureManager::onTouch(const rt::Touch& touch) {
    if (touch.phase == rt::TouchPhase::Began) {
        _finger = touch.id;
        _recognized = false;
        for (const auto& recognizer : _recognizers) recognizer->start();
    }
    if (touch.id != _finger) return;

    // A listener may change the list, so the loop uses indices.
    for (std::size_t i = 0; i < _recognizers.size() && !_recognized; ++i) {
        const rt::Ref<GestureRecognizer> recognizer = _recognizers[i];
        recognizer->process(touch, *this);
        _recognized = recognizer->isRecognized();
    }
    if (!_recognized) return;
    for (const auto& recognizer : _recognizers) recognizer->stop();
}

}  // namespace game
