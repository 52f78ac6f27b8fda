#include "services/gs/popup/assets/Button.h"

#include "services/gs/core/APIError.h"
#include "services/gs/popup/Popup.h"

namespace game::gs::popup {

const rt::FieldList& Button::Entry::fields() {
    static const rt::FieldList list{{"x", &Entry::x},
                                    {"y", &Entry::y},
                                    {"url", &Entry::url},
                                    {"overUrl", &Entry::overUrl},
                                    {"hitUrl", &Entry::hitUrl},
                                    {"moviq", &Entry::moviq},
                                    {"id", &Entry::id},
                                    {"swapId", &Entry::swapId},
                                    {"swappable", &Entry::swappable}};
    return list;
}

Button::Button(Entry entry, const FileCache& files, SystemServices& system)
    : _entry(std::move(entry)), _normal(makeLook(_entry.url, files, system)),
      _over(makeLook(_entry.overUrl, files, system)), _hit(makeLook(_entry.hitUrl, files, system)) {
    if (!_normal) throw APIError("Normal image must be passed to the Button class");
    setPosition(stageLength(_entry.x), stageLength(_entry.y));
    setTouchGroup(true);
    show(_normal);
}

void Button::build() {
    Asset::build();
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
    on(*_normal, rt::COMPLETE, [this] { send(rt::COMPLETE); });
}

rt::Ref<Image> Button::makeLook(const std::string& url, const FileCache& files,
                                SystemServices& system) const {
    if (url.empty()) return nullptr;
    try {
        return rt::make<Image>(Image::Entry{.url = url, .moviq = _entry.moviq}, files, system);
    } catch (const rt::LoadError&) {
        return nullptr;  // the button works without this picture
    }
}

void Button::onTouch(const rt::Touch& touch) {
    const bool clicked = _press.follow(touch, *this);
    const bool lifted = touch.phase == rt::TouchPhase::Ended && !touch.cancelled;
    if (_press.state == rt::ButtonState::Down && _hit)
        show(_hit);
    else
        show(_over && (lifted || _press.state != rt::ButtonState::Up) ? _over : _normal);
    if (clicked) click();
}

void Button::show(const rt::Ref<Image>& look) {
    if (look->parent() == this) return;
    removeChildren();
    addChild(look);
}

void Button::click() {
    bubble(rt::TRIGGERED);  // the sound service then plays the usual sound
    const bool reportsSwapId = _entry.swapId.toBool();
    const PopupEvent event{rt::Value::object({{"id", reportsSwapId ? _entry.swapId : _entry.id}})};
    send(reportsSwapId || _entry.swappable ? PopupEvent::TRANSITION_BUTTON_CLICK : PopupEvent::BUTTON_CLICK,
         event);
}

}  // namespace game::gs::popup
