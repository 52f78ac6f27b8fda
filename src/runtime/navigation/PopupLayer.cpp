#include "runtime/navigation/PopupLayer.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"

namespace rt {

constexpr double DUSK_SECONDS = 0.2;
constexpr float TOO_FAINT = 0.02f;

PopupLayer& PopupLayer::current() {
    return runtime().get<PopupLayer>();
}

Ref<DisplayObject> PopupLayer::defaultOverlay() {
    auto overlay = make<Quad>();
    overlay->setAlpha(0);
    return overlay;
}

void PopupLayer::build() {
    Container::build();
    setName("popups");
    on(runtime().stage(), RESIZE, [this] { stretchOverlays(); });
}

void PopupLayer::addPopUp(Ref<DisplayObject> popup, Ref<DisplayObject> overlay) {
    runtime().stage().addChild(*this);
    if (overlay) addChild(overlay);
    addChild(popup);
    _entries.push_back({popup, overlay});
    childrenChanged();  // the popup may have removed itself while it was added
    stretchOverlays();
}

// When a popup has gone, however it was closed, its overlay fades away.
void PopupLayer::childrenChanged() {
    const auto gone = std::ranges::find_if(
        _entries, [this](const Entry& entry) { return !entry.popup || entry.popup.get()->parent() != this; });
    if (gone == _entries.end()) return;
    const Ref<DisplayObject> overlay = gone->overlay.lock();
    _entries.erase(gone);
    if (overlay) fade(*overlay);
    childrenChanged();
}

void PopupLayer::leaveDusk(Ref<DisplayObject> overlay) {
    runtime().stage().addChild(*this);
    fade(addChildAt(std::move(overlay), 0));
}

void PopupLayer::fade(DisplayObject& overlay) {
    if (overlay.parent() != this) return;
    if (overlay.alpha() < TOO_FAINT || !stage()) {
        overlay.removeFromParent();
        return;
    }
    takeDusk();
    _dusk = overlay;
    overlay.setTouchable(false);
    stopTweens(overlay);
    tween(overlay, DUSK_SECONDS).alpha(0).then([this] { takeDusk(); });
}

float PopupLayer::takeDusk() {
    const Ref<DisplayObject> dusk = std::exchange(_dusk, {}).lock();
    if (!dusk) return 0;
    const float alpha = dusk->visible() ? dusk->alpha() : 0;
    dusk->removeFromParent();
    return alpha;
}

void PopupLayer::bringToFront(DisplayObject& popup) {
    if (DisplayObject* overlay = overlayOf(popup)) setChildIndex(*overlay, numChildren() - 1);
    setChildIndex(popup, numChildren() - 1);
}

std::vector<Ref<DisplayObject>> PopupLayer::popups() const {
    std::vector<Ref<DisplayObject>> popups;
    for (const Entry& entry : _entries) {
        if (entry.popup) popups.push_back(entry.popup.lock());
    }
    return popups;
}

DisplayObject* PopupLayer::overlayOf(const DisplayObject& popup) const {
    for (const Entry& entry : _entries) {
        if (entry.popup.get() == &popup) return entry.overlay.get();
    }
    return nullptr;
}

void PopupLayer::stretchOverlays() {
    const Size stage = runtime().stage().size();
    for (const Entry& entry : _entries) {
        if (entry.overlay) entry.overlay.get()->setSize(stage.width, stage.height);
    }
}

}  // namespace rt
