#pragma once
#include "runtime/display/Container.h"
#include "runtime/touch/Touch.h"

namespace game {

// Sends TRIGGERED when a finger has rested long enough on the stage's left edge.
class EasterEggTrigger : public rt::EventDispatcher {
public:
    rt::Rect hotSpot;
    int delay = 3000;  // milliseconds

protected:
    void build() override;
    virtual bool locationQualifies(const rt::Touch& touch) const { return hotSpot.contains(touch.global); }

private:
    void onTouch(const rt::Touch&);

    int _touchId = -1;
    rt::Handle _timer;
};

// Lists the shortcuts that have a label, so that a tap can run them. A long press on the left edge of the
// screen opens the list; with a keyboard, Ctrl+Space opens and closes it.
class ShortcutPanel : public rt::Object {
private:
    void build() override;
    void ending() override { close(); }
    void open();
    void close();

    rt::Ref<EasterEggTrigger> _trigger = rt::make<EasterEggTrigger>();
    rt::Weak<rt::Container> _overlay;
};

}  // namespace game
