#pragma once
#include "runtime/display/Container.h"

namespace rt {

// The stack of popups, above everything else on the stage. A modal popup has an overlay directly below it,
// which covers the stage and swallows touches.
class PopupLayer : public Container {
public:
    static PopupLayer& current();
    static Ref<DisplayObject> defaultOverlay();

    void addPopUp(Ref<DisplayObject> popup, Ref<DisplayObject> overlay = nullptr);
    void bringToFront(DisplayObject&);

    std::vector<Ref<DisplayObject>> popups() const;  // oldest first
    DisplayObject* overlayOf(const DisplayObject& popup) const;

    // If the overlay of a closed popup is still fading out, removes it and returns its alpha, else 0. The
    // next popup's overlay starts with this alpha, so that the screen does not flash between the two.
    float takeDusk();
    // Takes over the overlay of a popup that was shown outside this layer, and fades it out.
    void leaveDusk(Ref<DisplayObject> overlay);

protected:
    void build() override;
    void childrenChanged() override;

private:
    struct Entry {
        Weak<DisplayObject> popup, overlay;
    };

    void fade(DisplayObject& overlay);
    void stretchOverlays();

    std::vector<Entry> _entries;
    Weak<DisplayObject> _dusk;
};

}  // namespace rt
