#include "services/gs/popup/assets/InteractiveImage.h"

#include "runtime/display/Quad.h"
#include "services/gs/core/APIError.h"
#include "services/gs/popup/Popup.h"

namespace game::gs::popup {

static std::int64_t wholeMs(double ms) {
    return std::int64_t(ms > 0 ? std::min(ms, 1e9) : 0);
}

static const Clip& clipFor(const std::string& url, const FileCache& files) {
    if (url.empty()) throw APIError("Missing url for asset");
    const Clip& clip = fileFor(url, files);
    if (!clip.moves()) throw APIError("Error when loading moviq " + url);
    return clip;
}

const rt::FieldList& InteractiveImage::Entry::fields() {
    static const rt::FieldList list{{"url", &Entry::url},
                                    {"id", &Entry::id},
                                    {"x", &Entry::x},
                                    {"y", &Entry::y},
                                    {"activeHeight", &Entry::activeHeight},
                                    {"inactiveWidth", &Entry::inactiveWidth},
                                    {"inactiveHeight", &Entry::inactiveHeight},
                                    {"activateType", &Entry::activateType},
                                    {"activateTime", &Entry::activateTime},
                                    {"deactivateTime", &Entry::deactivateTime},
                                    {"deactivateBtn", &Entry::deactivateBtn}};
    return list;
}

InteractiveImage::InteractiveImage(Entry entry, const FileCache& files, SystemServices& system)
    : _entry(std::move(entry)),
      _clip(add<rt::FrameClip>(clipFor(_entry.url, files).frames, clipFor(_entry.url, files).fps)),
      _hitZone(add<rt::Quad>(stageLength(_entry.inactiveWidth), stageLength(_entry.inactiveHeight))),
      _wakesByPress(_entry.activateType == "click") {
    setPosition(stageLength(_entry.x), stageLength(_entry.y));
    _hitZone.setY(stageLength(_entry.activeHeight) - stageLength(_entry.inactiveHeight));
    _hitZone.setAlpha(0);
    _clip.setTouchable(false);
    if (_entry.deactivateBtn.isObject())
        _deactivateButton =
            rt::make<Button>(rt::readRecord<Button::Entry>(_entry.deactivateBtn), files, system);
}

void InteractiveImage::build() {
    Asset::build();
    on(_clip, rt::TAPPED, [this] { click(); });
    if (_deactivateButton)
        for (const auto& click : {PopupEvent::BUTTON_CLICK, PopupEvent::TRANSITION_BUTTON_CLICK})
            on(*_deactivateButton, click, [this] { deactivate(); });
    if (_wakesByPress) {
        once(_hitZone, rt::TAPPED, [this] { activate(); });
        return;
    }
    on(_hitZone, rt::TAPPED, [this] { click(); });
    if (_entry.activateType == "time")
        afterMs(wholeMs(_entry.activateTime), [this] { activate(); });
    else
        activate();
}

void InteractiveImage::activate() {
    _hitZone.setVisible(false);
    _clip.setTouchable(true);
    _clip.play();
    if (_deactivateButton) addChild(_deactivateButton);
    if (_entry.deactivateTime > 0)
        _sleeping = afterMs(wholeMs(_entry.deactivateTime), [this] { deactivate(); });
}

void InteractiveImage::deactivate() {
    _sleeping.cancel();
    if (_deactivateButton) _deactivateButton->removeFromParent();
    _clip.stop();
    _clip.setTouchable(false);
    _hitZone.setVisible(true);
}

void InteractiveImage::click() {
    send(PopupEvent::BUTTON_CLICK, {rt::Value::object({{"id", _entry.id}})});
}

}  // namespace game::gs::popup
