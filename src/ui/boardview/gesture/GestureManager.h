#pragma once
#include "ui/boardview/gesture/GestureRecognizer.h"

#include <vector>

namespace game {

// Turns the touches of one display object into GestureEvents, which it sends itself. The first recognizer to
// recognise a touch has it; the others stay silent until the next one begins.
class GestureManager : public rt::EventDispatcher {
public:
    explicit GestureManager(rt::DisplayObject& container);

    void addGestureRecognizer(rt::Ref<GestureRecognizer> recognizer) {
        _recognizers.push_back(std::move(recognizer));
    }
    void removeGestureRecognizers() { _recognizers.clear(); }
    void onTouch(const rt::Touch&);

private:
    std::vector<rt::Ref<GestureRecognizer>> _recognizers;
    int _finger = 0;  // id of the finger that came down last
    bool _recognized = false;
};

}  // namespace game
