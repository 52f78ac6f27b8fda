#include "app/developer/ShortcutPanel.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "ui/developer/Shortcuts.h"

namespace game {
namespace {

constexpr float PADDING = 28, DOUBLE_PADDING = 56, TEXT_FIELD_HEIGHT = 50, CELL_HEIGHT = 88;
constexpr float LABEL_FONT_SIZE = 34, HEADER_HEIGHT = 128;
constexpr const char* LABEL_FONT = "_sans";
constexpr rt::Color SEPARATOR_COLOR = 0xc8c7cc, OPTION_TEXT_COLOR = 0x8e8e93, GROUND_COLOR = 0xefeff4,
                    BLUE = 0x007aff;

rt::TextField& addLine(rt::Container& to, std::string_view text, float width, rt::HAlign align,
                       rt::Color color = 0) {
    auto& line = to.add<rt::TextField>(
        width, TEXT_FIELD_HEIGHT, text,
        rt::TextFormat{.font = LABEL_FONT, .size = LABEL_FONT_SIZE, .color = color, .hAlign = align});
    line.setAutoScale(true);
    return line;
}

class ShortcutCell : public rt::Container {
public:
    ShortcutCell(rt::Ref<Shortcut> shortcut, float width) : _shortcut(std::move(shortcut)), _width(width) {}

private:
    void build() override {
        Container::build();
        setName(_shortcut->label());
        _ground = &add<rt::Quad>(_width, CELL_HEIGHT);
        const rt::Point place{PADDING, (CELL_HEIGHT - TEXT_FIELD_HEIGHT) / 2};
        addLine(*this, _shortcut->label(), _width - DOUBLE_PADDING, rt::HAlign::Left).setPosition(place);
        _option = &addLine(*this, _shortcut->optionLabel(), _width - DOUBLE_PADDING, rt::HAlign::Right,
                           OPTION_TEXT_COLOR);
        _option->setPosition(place);
        add<rt::Quad>(_width - 30, 1.f, SEPARATOR_COLOR).setPosition(30, CELL_HEIGHT - 1);

        on(*_shortcut, Shortcut::CHANGE, [this] { _option->setText(_shortcut->optionLabel()); });
        on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
            if (touch.phase != rt::TouchPhase::Began) return;
            flash();
            _shortcut->execute();
        });
    }

    void flash() {
        constexpr double TOUCHED = 200, WHITE = 255, SECONDS = 0.25;
        shade(TOUCHED);
        _fade.end();
        _fade.tween(SECONDS).delay(SECONDS).ease(rt::ease::Linear).count(TOUCHED, WHITE, [this](double grey) {
            shade(grey);
        });
    }
    void shade(double grey) { _ground->setColor(rt::Color(grey) * 0x010101); }

    rt::Ref<Shortcut> _shortcut;
    float _width;
    rt::Quad* _ground = nullptr;
    rt::TextField* _option = nullptr;
    rt::Scope _fade{*this};
};

class BackButton : public rt::Container {
public:
    rt::DisplayObject* hitTest(rt::Point local) override { return _hitArea.contains(local) ? this : nullptr; }
    bool showsHandCursor() const override { return true; }

private:
    void build() override {
        Container::build();
        setName("BackButton");
        for (const float turn : {-0.785f, 0.785f}) {
            auto& bar = add<rt::Quad>(26.f, 5.f, BLUE);
            bar.setPivotY(2.5f);
            bar.setPosition(8, 30);
            bar.setRotation(turn);
        }
        rt::TextField& text = addLine(*this, "Back", 120, rt::HAlign::Left, BLUE);
        text.setPosition(40, 5);
        _hitArea = {0, 0, 40 + text.textBounds().width, 60};
        on(*this, rt::TOUCH, [this](const rt::Touch& touch) {
            if (touch.phase == rt::TouchPhase::Began) bubble(rt::TRIGGERED);
        });
    }

    rt::Rect _hitArea;
};

}  // namespace

void EasterEggTrigger::build() {
    EventDispatcher::build();
    rt::Stage& stage = rt::runtime().stage();
    hotSpot = {0, 0, 100, stage.stageHeight()};
    on(stage, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
}

void EasterEggTrigger::onTouch(const rt::Touch& touch) {
    if (touch.id == _touchId) {
        _touchId = -1;
        _timer.cancel();
    } else if (_touchId < 0 && touch.phase == rt::TouchPhase::Began && locationQualifies(touch)) {
        _touchId = touch.id;
        _timer = afterMs(delay, [this] { send(rt::TRIGGERED); });
    }
}

void ShortcutPanel::build() {
    _trigger->delay = 1000;
    on(*_trigger, rt::TRIGGERED, [this] { open(); });
    Shortcuts::add(scope(), "^ ", [this] { _overlay ? close() : open(); });
}

void ShortcutPanel::open() {
    if (_overlay) return;
    rt::Stage& stage = rt::runtime().stage();
    const float width = stage.stageWidth();
    auto& overlay = stage.add<rt::Container>();
    _overlay = overlay;
    overlay.setName("ShortcutPanel");
    overlay.add<rt::Quad>(width, stage.stageHeight(), GROUND_COLOR);

    rt::TextField& title = addLine(overlay, "Shortcuts", width, rt::HAlign::Center);
    rt::TextFormat bold = title.format();
    bold.bold = true;
    title.setFormat(bold);
    title.setY(55);
    auto& back = overlay.add<BackButton>();
    back.setPosition(16, 50);
    tap(&back, [this] { close(); });
    overlay.add<rt::Quad>(width, 1.f, SEPARATOR_COLOR).setY(HEADER_HEIGHT - 1);

    float y = HEADER_HEIGHT;
    for (const rt::Ref<Shortcut>& shortcut : Shortcuts::init().shortcuts())
        if (!shortcut->label().empty())
            overlay.add<ShortcutCell>(shortcut, width).setY(std::exchange(y, y + CELL_HEIGHT));
}

void ShortcutPanel::close() {
    std::exchange(_overlay, nullptr).with([](rt::Container& overlay) { overlay.dispose(); });
}

}  // namespace game
