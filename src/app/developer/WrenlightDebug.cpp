#include "app/developer/WrenlightDebug.h"

#include "app/developer/DisplayListUtils.h"
#include "runtime/Runtime.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "ui/developer/Shortcuts.h"

namespace game {
namespace {

// Without a limit, an error in every frame would make the text grow for ever.
constexpr std::size_t LONGEST_TEXT = 8000;

rt::Stage& stage() {
    return rt::runtime().stage();
}

}  // namespace

void UncaughtErrorOverlay::init() {
    if (_listening.active()) return;
    _listening =
        on(stage(), rt::UNCAUGHT_ERROR, [this](const std::string& error) { log("uncaughtError: " + error); });
}

void UncaughtErrorOverlay::ending() {
    if (_overlay) _overlay->removeFromParent();
}

void UncaughtErrorOverlay::log(std::string_view line) {
    if (!_overlay) buildOverlay();
    stage().addChild(*_overlay);
    if (_text->text().size() < LONGEST_TEXT) _text->setText(_text->text() + std::string(line) + "\n");
}

void UncaughtErrorOverlay::buildOverlay() {
    const auto [width, height] = stage().size();
    _overlay = rt::make<rt::Container>();
    _overlay->setName("UncaughtErrorOverlay");
    _overlay->add<rt::Quad>(width, height, 0x000000).setAlpha(0.6f);
    _text = &_overlay->add<rt::TextField>(width, height, "",
                                          rt::TextFormat{.font = "monospace",
                                                         .size = 12,
                                                         .color = 0x00ff00,
                                                         .bold = true,
                                                         .hAlign = rt::HAlign::Left,
                                                         .vAlign = rt::VAlign::Top});

    auto& clear = _overlay->add<rt::Quad>(150.f, 75.f, 0xffffff);
    clear.setName("Clear");
    clear.setAlpha(0.8f);
    clear.setPosition(width - 200, height - 150);
    auto& caption = _overlay->add<rt::TextField>(
        100.f, 25.f, "Clear",
        rt::TextFormat{.font = "_sans", .size = 15, .color = 0, .bold = true, .hAlign = rt::HAlign::Left});
    caption.setPosition(width - 150, height - 125);
    caption.setTouchable(false);
    on(clear, rt::TAPPED, [this] {
        _text->setText("");
        _overlay->removeFromParent();
    });
}

void WrenlightDebug::install() {
    Singleton::service<UncaughtErrorOverlay>().init();
    Shortcuts::init();
    Shortcuts::add(scope(), "^d", [] { DisplayListUtils::dumpTree(stage()); });
    Shortcuts::add(scope(), "^p", [this] { armPinpoint(); });
    _panel = rt::make<ShortcutPanel>();
}

void WrenlightDebug::armPinpoint() {
    _pinpoint.end();
    _pinpoint.on(stage(), rt::TOUCH, [this](const rt::Touch& touch) {
        if (touch.phase != rt::TouchPhase::Began) return;
        _pinpoint.end();
        DisplayListUtils::visit(stage(), [&touch](rt::DisplayObject& object, int index, int depth) {
            if (&object == touch.target || object.globalBounds().contains(touch.global))
                DisplayListUtils::logLine(object, index, depth);
        });
    });
}

}  // namespace game
