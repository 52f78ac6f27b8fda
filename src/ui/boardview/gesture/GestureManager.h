#pragma once
#include "ui/boardview/gesture/GestureRecognizer.h"

#include <vector>

namespace game {

// Turns the touches of one display object into GestureEvents, and sends these to its own listeners. Only the
// first recognizer that recognises a touch reports it; the others are ignored until the next touch.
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
